/*
 * Draws the invitation as one wide button, with the gift and its shine on one side, the text
 * beside them and a label at the end. It knows nothing of referrals: a press plays the click sound
 * and calls onClick, and the caller opens the dialog.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { shineUrl } from '../reveal/shine.ts';

const giftUrl = mediaUrl('src/assets/shop/gift.webp');

export function InviteBanner({ onClick }: { onClick: () => void }) {
  // Only the gift is given alternative text here, since the shine is decoration. The headline
  // scales with the viewport width and must not wrap.
  return (
    <button
      type="button"
      className="press invite-banner"
      onPointerDown={sinkWhilePressed}
      onClick={() => {
        playClickSound();
        onClick();
      }}
    >
      <span className="invite-gift">
        <AssetImage src={shineUrl} draggable={false} className="invite-shine" />
        <AssetImage src={giftUrl} alt="دعوت از دوستان" draggable={false} className="relative size-full" />
      </span>
      <span className="relative flex flex-1 flex-col items-start">
        <span className="font-extrabold text-[#6b3200]">با دعوت از دوستان</span>
        <PresetText
          preset="outlinedWhite"
          className="text-[length:clamp(1rem,18vw-2.6rem,1.7rem)] leading-9 whitespace-nowrap"
        >
          کلی جم جمع کن
        </PresetText>
      </span>
      <PresetText preset="outlinedWhite" className="invite-free">
        رایگان
      </PresetText>
    </button>
  );
}
