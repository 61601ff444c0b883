/*
 * Draws an item's picture in a rounded box, or a short placeholder word when itemImages has no
 * entry for its id. A className given by the caller replaces the default size, so it must bring
 * its own.
 */
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import { itemImages } from '#cosmetics/itemImages.ts';
import { joinClasses } from '#ui/joinClasses.ts';

interface ItemThumbnailProps {
  item: { id: string; gameSlug: string; slot: string };
  className?: string;
}

export function ItemThumbnail({ item, className = 'size-14' }: ItemThumbnailProps) {
  return (
    <span
      className={joinClasses(
        'grid shrink-0 place-items-center overflow-clip rounded-xl bg-[#dfe7f2] text-xs font-bold text-ink/70',
        className,
      )}
    >
      {itemImages[item.id] ? <ItemPicture item={item} /> : 'آیتم'}
    </span>
  );
}
