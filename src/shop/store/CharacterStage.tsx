/*
 * Draws a character item on a stage background, with a bar for its name and gem price underneath.
 * The still picture is built first and then used in one of two places: as the fallback of the
 * turnable preview, or on its own when the item has no skin to preview.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { ShopCharacterPreviewFrame } from '../preview/ShopCharacterPreviewFrame.tsx';
import { GemPrice } from './GemPrice.tsx';
import { SaleItemPicture } from './SaleItemPicture.tsx';

const stageUrl = mediaUrl('src/assets/shop/stage.webp');

/** The character as a figure that can be turned, above its name and price. */
export function CharacterStage({ item }: { item: ShopItem }) {
  // Without an id there is no figure to turn, so the branch below puts the still picture into a
  // box with the same character-view class.
  const skinId = skinIdOfItem(item.id);
  // A bust, which stands on the bar.
  const picture = (
    <span className="self-end">
      <SaleItemPicture item={item} size={270} />
    </span>
  );
  return (
    <div className="character-stage">
      <AssetImage
        src={stageUrl}
        draggable={false}
        className="absolute inset-0 size-full object-cover object-bottom"
      />
      {skinId ? (
        <ShopCharacterPreviewFrame
          skinId={skinId}
          name={item.name}
          fallback={picture}
          sizeClass="character-view"
        />
      ) : (
        <div className="character-view relative grid place-items-center">{picture}</div>
      )}
      <div className="character-bar">
        <span className="min-w-0 truncate">{item.name}</span>
        <GemPrice gems={item.priceGems} size={24} />
      </div>
    </div>
  );
}
