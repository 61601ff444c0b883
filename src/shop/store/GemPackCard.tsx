/*
 * Shows one gem pack as a single large button with its amount, picture and price. It starts no
 * payment itself: a press plays the click sound and then calls onClick, where the caller decides
 * what happens.
 */
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import type { GemPack } from './gemPacks.ts';

interface GemPackCardProps {
  pack: GemPack;
  /**
   * The store sets this while a gem payment is pending. A disabled button fires no click, so no
   * second payment can start from another card.
   */
  disabled: boolean;
  onClick: () => void;
}

export function GemPackCard({ pack, disabled, onClick }: GemPackCardProps) {
  return (
    <button
      type="button"
      disabled={disabled}
      className="press store-card gem-pack"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <span dir="ltr" className="flex items-center gap-1">
        <SpriteIcon name="gem" size={22} />
        <PresetText preset="outlinedWhite" className="text-2xl leading-7">
          {pack.gems}
        </PresetText>
      </span>
      <AssetImage
        src={pack.picture}
        alt={`${pack.gems} gems`}
        draggable={false}
        className="min-h-0 flex-1 object-contain"
      />
      <PresetText preset="outlinedWhite" className="store-price">
        {pack.price}
      </PresetText>
    </button>
  );
}
