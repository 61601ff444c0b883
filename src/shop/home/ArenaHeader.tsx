import { CastleView, type CastleViewProps } from '#cosmetics/CastleView.tsx';
import { mediaUrl } from '#media/mediaUrl.ts';
import { BackgroundPortal } from '#ui/frame/BackgroundPortal.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

interface ArenaHeaderProps extends CastleViewProps {
  hideLogo?: boolean;
}

const logoUrl = mediaUrl('src/assets/shop/arena-logo.webp');

/** The player's castle on the hill of the background picture, with the arena's name above it. */
export function ArenaHeader({ hideLogo = false, ...castle }: ArenaHeaderProps) {
  return (
    <BackgroundPortal>
      <div className="absolute top-[33.5%] left-[50.25%] w-1/3 -translate-x-1/2">
        <AssetImage
          src={logoUrl}
          alt="Arena"
          draggable={false}
          className={joinClasses(
            'pointer-events-none absolute bottom-full left-1/2 w-[90%] landscape:bottom-[88%] max-w-64 -translate-x-1/2 transition duration-700 ease-settle',
            hideLogo && '-translate-y-12 opacity-0',
          )}
        />
        <CastleView
          {...castle}
          hideBase
          className={joinClasses('scale-108', !castle.onClick && 'pointer-events-none')}
        />
      </div>
    </BackgroundPortal>
  );
}
