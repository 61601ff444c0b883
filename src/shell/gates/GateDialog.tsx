/*
 * Common frame of the gate dialogs: it passes layer and title to AppDialog and lays out message,
 * note and buttons.
 */
import type { ReactNode } from 'react';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { Layer } from '#ui/layers.ts';

interface GateDialogProps {
  open: boolean;
  title: string;
  /** Line breaks are kept. */
  message: string;
  layer: Layer;
  avatarType?: number;
  /** Undefined for gates that only their buttons can close. */
  onClose?: () => void;
  closeOnBackdropClick?: boolean;
  className?: string;
  /** Small print below the message. */
  note?: string;
  children?: ReactNode;
}

/**
 * The presence of onClose alone decides whether the dialog is dismissible, so passing even an
 * empty function makes it closable. Falsy children, such as a condition that failed, leave no
 * empty button area.
 */
export function GateDialog({
  open,
  title,
  message,
  layer,
  avatarType = 3,
  onClose,
  closeOnBackdropClick = true,
  className,
  note,
  children,
}: GateDialogProps) {
  return (
    <AppDialog
      open={open}
      onClose={() => onClose?.()}
      dismissible={onClose !== undefined}
      closeOnBackdropClick={closeOnBackdropClick}
      avatarType={avatarType}
      title={title}
      layer={layer}
      isUnasked
      className={className}
    >
      <p className="text-center leading-7 font-bold whitespace-pre-line">{message}</p>
      {note && <p className="mt-2 text-center text-xs text-ink/70">{note}</p>}
      {children && <div className="mt-5 flex flex-col gap-2">{children}</div>}
    </AppDialog>
  );
}
