import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { appBackgroundImageUrl } from '#ui/pictures/pictures.ts';

interface CastleBackdropProps {
  children: ReactNode;
  className?: string;
}

/**
 * A window on the landscape of the home page, as wide as the sheet, in which a castle stands where it stands there:
 * the sizes are those of the landscape's round place. It is a picture: nothing on it can be pressed.
 */
export function CastleBackdrop({ children, className }: CastleBackdropProps) {
  return (
    <div className={joinClasses('castle-backdrop-box', className)}>
      <div className="castle-backdrop">
        <AssetImage src={appBackgroundImageUrl} draggable={false} className="castle-backdrop-land" />
        <div className="castle-backdrop-castle" inert>
          {children}
        </div>
      </div>
    </div>
  );
}
