import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { AssetImage } from '../pictures/AssetImage.tsx';
import { dialogMascotImages } from '../pictures/pictures.ts';
import { DialogFrame } from './DialogFrame.tsx';

interface DialogPanelProps {
  /** Picture of the mascot, 1 to 8; see `dialogMascotImages`. */
  avatarType: number;
  /** The heading, of the class "dialog-title". */
  heading: ReactNode;
  children?: ReactNode;
  /** Drawn behind mascot and panel. */
  halo?: ReactNode;
  className?: string;
}

/** The framed panel of dialogs, with the mascot on its upper edge. */
export function DialogPanel({ avatarType, heading, halo, children, className }: DialogPanelProps) {
  return (
    <div className={joinClasses('dialog-panel', className)}>
      {halo && <div className="dialog-halo">{halo}</div>}
      <AssetImage
        key={avatarType}
        src={dialogMascotImages[avatarType - 1] ?? dialogMascotImages[0]}
        alt="Dialog Avatar"
        draggable={false}
        className="dialog-mascot"
      />
      <DialogFrame />
      <div className="relative flex h-[50px] shrink-0 items-center justify-center px-12">{heading}</div>
      <div className="dialog-body">{children}</div>
    </div>
  );
}
