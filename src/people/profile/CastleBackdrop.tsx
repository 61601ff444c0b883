import type { ReactNode } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { appBackgroundImageUrl } from '#ui/pictures/pictures.ts';

interface CastleBackdropProps {
  children: ReactNode;
  className?: string;
}

/**
 * A section of the home page's landscape, as wide as the sheet, with a castle in its usual place. Sizes match the home
 * page's. Not interactive.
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
