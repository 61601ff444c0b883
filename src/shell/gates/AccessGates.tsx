/*
 * The dialogs that tell the user why the app can't be used or what is new, each a GateDialog with
 * its own texts and layer. Those without onClose can't be dismissed, so they stay until the caller
 * sets open to false.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { GateDialog } from './GateDialog.tsx';

interface LockdownGateProps {
  open: boolean;
  message: string;
  showLoginButton?: boolean;
  onLoginClick?: () => void;
}

/**
 * Without the login button the children are false, and GateDialog then leaves out the button area.
 */
export function LockdownGate({ open, message, showLoginButton = false, onLoginClick }: LockdownGateProps) {
  return (
    <GateDialog open={open} title="برنامه موقتاً بسته است" message={message} layer="lockdown">
      {showLoginButton && <Button3D text="ورود ادمین / ناظر" width="100%" onClick={() => onLoginClick?.()} />}
    </GateDialog>
  );
}

interface AnnouncementDialogProps {
  open: boolean;
  message: string;
  onClose: () => void;
}

/**
 * The backdrop doesn't close it, so that a stray tap can't count as having read the message.
 */
export function AnnouncementDialog({ open, message, onClose }: AnnouncementDialogProps) {
  return (
    <GateDialog
      open={open}
      title="اطلاع‌رسانی"
      message={message}
      avatarType={4}
      layer="announcement"
      onClose={onClose}
      closeOnBackdropClick={false}
    >
      <Button3D text="متوجه شدم" color="green" width="100%" onClick={onClose} />
    </GateDialog>
  );
}

export function ConnectionFailedGate({ open, onRetry }: { open: boolean; onRetry: () => void }) {
  return (
    <GateDialog
      open={open}
      title="اتصال برقرار نشد"
      message="بارگذاری برنامه بیش از حد طول کشید. اتصال اینترنت را بررسی کنید و دوباره تلاش کنید."
      layer="cover"
    >
      <Button3D text="تلاش مجدد" color="green" width="100%" onClick={onRetry} />
    </GateDialog>
  );
}

/**
 * Has no button and no onClose: the user can do nothing here but read.
 */
export function RestrictionGate({ open, message }: { open: boolean; message: string }) {
  return <GateDialog open={open} title="دسترسی محدود شده" message={message} layer="restriction" />;
}
