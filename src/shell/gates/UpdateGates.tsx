/*
 * Chooses the update dialog by platform and by urgency. UpdateGate picks the native or the web
 * variant, and each of these shows SoftUpdate when the update can be postponed and ForcedUpdate
 * otherwise. The variants differ in the version label and, for forced updates, in texts and
 * action.
 */
import { openAppUpdate, openWebsite } from '#core/wrapper/openPages.ts';
import { appVersion, hardReload, isNativeShell } from '#media/platform.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { GateDialog } from './GateDialog.tsx';
import { forcedUpdateTexts, softUpdateMessage } from './updateTexts.ts';

/**
 * The two forms use different callbacks: onDismiss matters only with dismissible, and onCorrect
 * only without it.
 */
interface UpdateGateProps {
  open: boolean;
  serverVersion?: string;
  /** The user can postpone the update. */
  dismissible?: boolean;
  onDismiss?: () => void;
  /** For administrators: opens the panel, because no update can help when the server's version was mistyped. */
  onCorrect?: () => void;
}

interface SoftUpdateProps {
  open: boolean;
  note: string;
  onDismiss?: () => void;
}

/**
 * The wrapper around onDismiss is defined in any case, so GateDialog treats this dialog as
 * closable. Closing it counts as postponing, just like the second button. The download button
 * opens the website on both platforms.
 */
function SoftUpdate({ open, note, onDismiss }: SoftUpdateProps) {
  const dismiss = () => onDismiss?.();
  return (
    <GateDialog
      open={open}
      title="بروزرسانی موجود است"
      message={softUpdateMessage}
      note={note}
      layer="question"
      onClose={dismiss}
    >
      <Button3D text="دانلود بازی" color="green" width="100%" onClick={openWebsite} />
      <Button3D text="بعداً" color="black" width="100%" onClick={dismiss} />
    </GateDialog>
  );
}

interface ForcedUpdateProps {
  open: boolean;
  message: string;
  note: string;
  button: string;
  onUpdate: () => void;
  onCorrect?: () => void;
}

/** Shown over the splash screen, which stays sharp behind it. */
function ForcedUpdate({ open, message, note, button, onUpdate, onCorrect }: ForcedUpdateProps) {
  return (
    <GateDialog
      open={open}
      title="بروزرسانی لازم است"
      message={message}
      note={note}
      layer="cover"
      className="backdrop-blur-none"
    >
      <Button3D text={button} color="green" width="100%" onClick={onUpdate} />
      {onCorrect && <Button3D text="اصلاح نسخه در پنل" width="100%" onClick={onCorrect} />}
    </GateDialog>
  );
}

/**
 * A missing or empty server version drops the whole second part, leaving the label and the
 * installed version.
 */
const versionNote = (label: string, serverVersion?: string) =>
  `${label}: ${appVersion}${serverVersion ? ` · نسخه سرور: ${serverVersion}` : ''}`;

function NativeUpdateGate({
  open,
  serverVersion,
  dismissible = false,
  onDismiss,
  onCorrect,
}: UpdateGateProps) {
  const note = versionNote('نسخه نصب‌شده', serverVersion);
  if (dismissible) return <SoftUpdate open={open} note={note} onDismiss={onDismiss} />;
  // The spread supplies message and button, which depend on where the app was installed from.
  return (
    <ForcedUpdate
      open={open}
      note={note}
      {...forcedUpdateTexts()}
      onUpdate={openAppUpdate}
      onCorrect={onCorrect}
    />
  );
}

/**
 * Same choice as in the native variant, but the forced update reloads the page, since the web
 * build needs no store.
 */
function WebUpdateGate({ open, serverVersion, dismissible = false, onDismiss, onCorrect }: UpdateGateProps) {
  const note = versionNote('نسخه فعلی', serverVersion);
  if (dismissible) return <SoftUpdate open={open} note={note} onDismiss={onDismiss} />;
  return (
    <ForcedUpdate
      open={open}
      note={note}
      message="نسخه جدید آماده است. برای دریافت تغییرات، بروزرسانی را بزنید."
      button="بروزرسانی"
      onUpdate={hardReload}
      onCorrect={onCorrect}
    />
  );
}

/** Update dialog of this build: the Android app is updated by its store, the page by a reload. */
export const UpdateGate = (gate: UpdateGateProps) =>
  isNativeShell() ? <NativeUpdateGate {...gate} /> : <WebUpdateGate {...gate} />;
