import { itemImages } from '#cosmetics/itemImages.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

interface SaleItemPictureProps {
  item: { id: string; slot: string };
  /** In pixels. */
  size: number;
}

/** An item's picture, or a gem for items without one. Pitches are cropped to a square below their upper end. */
export function SaleItemPicture({ item, size }: SaleItemPictureProps) {
  const picture = itemImages[item.id];
  if (!picture) return <SpriteIcon name="gem" size={size} />;
  const isPitch = item.slot === 'pitch';
  return (
    <AssetImage
      src={picture}
      draggable={false}
      className={isPitch ? 'rounded-xl object-cover object-[50%_18%]' : 'object-contain'}
      style={{ width: size, height: size }}
    />
  );
}
