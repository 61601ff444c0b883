import { castleBaseImage, castleImageForLevel } from '#cosmetics/castleImages.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';

export function CastleThumbnail({ level, className = 'w-16' }: { level: number; className?: string }) {
  return (
    <span className={joinClasses('relative block aspect-square', className)}>
      <AssetImage
        src={castleBaseImage}
        draggable={false}
        className="absolute inset-0 size-full drop-shadow-[-4px_4px_0_rgb(0_0_0/0.25)]"
      />
      <AssetImage src={castleImageForLevel(level)} draggable={false} className="absolute inset-0 size-full" />
    </span>
  );
}
