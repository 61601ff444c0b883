import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { itemImageOrCover } from './itemImages.ts';

interface ItemPictureProps {
  item: { id: string; gameSlug: string; slot: string };
  className?: string;
}

/** An item in its tile: pitches fill it, cut round their centre line; anything else shows whole. */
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
