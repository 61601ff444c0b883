import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { itemImageOrCover } from './itemImages.ts';

interface ItemPictureProps {
  item: { id: string; gameSlug: string; slot: string };
  className?: string;
}

/** An item's picture in its tile: pitches fill it, cropped around their centre line; others are shown whole. */
export function ItemPicture({ item, className }: ItemPictureProps) {
  return (
    <AssetImage
      src={itemImageOrCover(item)}
      draggable={false}
      className={joinClasses(
        'size-full',
        item.slot === 'pitch' ? 'object-cover object-[50%_18%]' : 'object-contain p-1.5',
        className,
      )}
    />
  );
}
