/*
 * Covers the page with one large button that shows a new item's picture, or a star if it has none,
 * above its name. A tap goes through dismiss, which ignores it in the first moments and then tells
 * the caller. The caller decides what follows, such as showing the next item.
 */
import { useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { itemImages, largeItemImage } from '#cosmetics/itemImages.ts';
import { isCharacterItem } from '#rules/characterSkins.ts';
import type { ItemEffect } from '#rules/records/shop.ts';
import { reactionMs } from '#ui/dialogs/secondTap.ts';
import { useModal } from '#ui/dialogs/useModal.ts';
import { layerIndex } from '#ui/layers.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { RevealedPicture } from './RevealedPicture.tsx';
import { shineUrl } from './shine.ts';
import './reveal.css';

/**
 * Pixels by slot; any slot not listed gets 160.
 */
const pictureSizes: Partial<Record<string, number>> = { pitch: 176, skin: 208 };

interface ItemRevealOverlayProps {
  item: ItemEffect;
  onDismiss: () => void;
}

/** Shows a new item over the whole screen until it is tapped. */
export function ItemRevealOverlay({ item, onDismiss }: ItemRevealOverlayProps) {
  const overlay = useRef<HTMLButtonElement>(null);
  // The initializer runs once per mount, so rerenders do not restart the delay. PendingItemEffects
  // keys the overlay by item id, which gives the next item a fresh start time.
  const [shownAt] = useState(() => performance.now());
  const dismiss = () => {
    // A tap on what lay here before must not end the reveal.
    if (performance.now() - shownAt > reactionMs) onDismiss();
  };
  // The modal hook gets the same guarded dismiss as the click, so closing through it obeys the
  // delay too.
  useModal(true, overlay, 'picture', dismiss);
  const picture = itemImages[item.id];
  const size = pictureSizes[item.slot] ?? 160;

  // Rendered into the body, so that no clipping or stacking of the parent elements affects it.
  return createPortal(
    <button
      ref={overlay}
      type="button"
      lang="fa"
      dir="rtl"
      aria-label={`بستن افکت آیتم ${item.name}`}
      className="item-reveal"
      style={{ zIndex: layerIndex('picture') }}
      onClick={dismiss}
    >
      <AssetImage src={shineUrl} draggable={false} className="reveal-shine" />
      <span className="reveal-item">
        {picture ? (
          <RevealedPicture
            small={picture}
            large={largeItemImage(item.id)}
            // Of a character it shows the whole figure, not only the bust.
            isEnlarged={!isCharacterItem(item)}
            className={item.slot === 'pitch' ? 'rounded-3xl object-cover object-[50%_18%]' : 'object-contain'}
            size={size}
          />
        ) : (
          <span className="grid size-40 place-items-center text-9xl text-gold">★</span>
        )}
        <PresetText preset="outlinedWhite" className="text-4xl leading-12">
          {item.name}
        </PresetText>
      </span>
    </button>,
    document.body,
  );
}
