/*
 * Shows one shop item as a button with its kind, picture, name and price. An owned item stays
 * visible but is disabled, and a text takes the place of its price.
 */
import { isCharacterItem } from '#rules/characterSkins.ts';
import { gameLabel } from '#rules/gameLabels.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import { GemPrice } from './GemPrice.tsx';
import { SaleItemPicture } from './SaleItemPicture.tsx';

/**
 * Picture sizes in pixels by slot. A slot that is not listed yields undefined, and the card then
 * uses 64.
 */
const pictureSizes: Partial<Record<string, number>> = { pitch: 72, skin: 76 };

export function ItemCard({ item, onClick }: { item: ShopItem; onClick: () => void }) {
  const isCharacter = isCharacterItem(item);
  // Characters and boards share the skin slot. A skin that is no character gets the class
  // is-board, while a pitch gets is-pitch from its slot.
  const kind = item.slot === 'skin' && !isCharacter ? 'board' : item.slot;
  return (
    <button
      type="button"
      disabled={item.owned}
      className={joinClasses('press store-card item-card', `is-${kind}`)}
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <span className="item-kind">{isCharacter ? 'کاراکتر' : gameLabel(item.gameSlug)}</span>
      <span className="grid flex-1 place-items-center">
        <SaleItemPicture item={item} size={pictureSizes[item.slot] ?? 64} />
      </span>
      <span className="item-name">{item.name}</span>
      <PresetText preset="outlinedWhite" className={joinClasses('store-price', item.owned && 'is-paid')}>
        {item.owned ? 'خریده‌شده' : <GemPrice gems={item.priceGems} />}
      </PresetText>
    </button>
  );
}
