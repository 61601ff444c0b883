/*
 * Asks the player whether to leave; "yes" ends the app through the Android bridge or closes the
 * window, "no" only calls `onClose`.
 */
import { disableBackgroundMusic } from '#core/audio/backgroundMusic.ts';
import { getAndroidBridge } from '#core/wrapper/androidBridge.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { Layer } from '#ui/layers.ts';

interface ExitDialogProps {
  open: boolean;
  onClose: () => void;
  layer: Layer;
}

export function ExitDialog({ open, onClose, layer }: ExitDialogProps) {
  // The dialog is closed first because the page may outlive this call: browsers can ignore
  // `window.close()` for a tab that no script opened.
  const leave = () => {
    onClose();
    disableBackgroundMusic(true);
    const bridge = getAndroidBridge();
    // An Android bridge without `exitApp` also falls through to closing the window.
    if (bridge?.exitApp) bridge.exitApp();
    else window.close();
  };
  return (
    <AppDialog
      open={open}
      onClose={onClose}
      avatarType={1}
      title="خروج"
      layer={layer}
      closeOnBackdropClick={false}
      showCloseButton={false}
    >
      <p className="mb-5 text-center leading-7 font-bold">مطمئنی که می‌خوای بازی رو ترک کنی؟</p>
      <div className="grid grid-cols-2 gap-3">
        <Button3D text="بله" color="green" width="100%" onClick={leave} />
        <Button3D text="خیر" color="black" width="100%" onClick={onClose} />
      </div>
    </AppDialog>
  );
}
