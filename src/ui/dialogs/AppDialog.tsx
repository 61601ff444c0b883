import type { ReactNode } from 'react';
import { IconButton3D } from '../buttons/IconButton3D.tsx';
import type { Layer } from '../layers.ts';
import { dialogCloseIconUrl } from '../pictures/pictures.ts';
import { DialogOverlay } from './DialogOverlay.tsx';
import { DialogPanel } from './DialogPanel.tsx';

interface AppDialogProps {
  open: boolean;
  onClose: () => void;
  children?: ReactNode;
  /** Added to the overlay. */
  className?: string;
  /** Added to the panel. */
  contentClassName?: string;
  closeOnBackdropClick?: boolean;
  /** False when only the dialog's own buttons may close it. */
  dismissible?: boolean;
  showCloseButton?: boolean;
  dir?: 'rtl' | 'ltr';
  /** Picture of the mascot, 1 to 8; see `dialogMascotImages`. */
  avatarType?: number;
  title?: string;
  /** Shown behind panel and mascot, centred on the mascot. */
  halo?: ReactNode;
  layer?: Layer;
  /** The dialog opens without the user's doing: taps of the first moment are ignored. */
  isUnasked?: boolean;
}

export function AppDialog({
  open,
  onClose,
  children,
  className,
  contentClassName,
  closeOnBackdropClick = true,
  dismissible = true,
  showCloseButton = true,
  dir = 'rtl',
  avatarType = 1,
  title = 'No Title',
  halo,
  layer = 'dialog',
  isUnasked,
}: AppDialogProps) {
  return (
    <DialogOverlay
      open={open}
      label={title}
      onDismiss={dismissible ? onClose : null}
      onBackdropClick={dismissible && closeOnBackdropClick ? onClose : null}
      dir={dir}
      layer={layer}
      isUnasked={isUnasked}
      className={className}
    >
      <DialogPanel
        avatarType={avatarType}
        halo={halo}
        className={contentClassName}
        heading={
          <>
            <h2 className="dialog-title">{title}</h2>
            {showCloseButton && dismissible && (
              <IconButton3D
                icon={dialogCloseIconUrl}
                iconAlt="بستن"
                color="red"
                size={30}
                onClick={onClose}
                className="hit-area absolute! top-2 right-2.5"
              />
            )}
          </>
        }
      >
        {children}
      </DialogPanel>
    </DialogOverlay>
  );
}
