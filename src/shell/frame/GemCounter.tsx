/*
 * Shows the gem balance beside its icon, with the shop button at the end, and shrinks the digits
 * so that long balances stay inside the track.
 */
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { formatNumber } from '#ui/text/format.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import { ShopLink } from './ShopLink.tsx';

/** Divided by the number of characters it gives the font size in pixels at which long numbers fit. */
const roomForText = 100;

export function GemCounter({ value = 0 }: { value?: number }) {
  // The size follows the formatted text, so separators count too: 7 characters give min(14, 14.3)
  // = 14 px, 10 characters give 10 px. A missing balance is shown as zero.
  const text = formatNumber(value);
  return (
    <div dir="ltr" className="relative flex h-11 w-30 shrink-0 items-center">
      <div data-collect-target="gem" className="absolute left-0 z-1 size-10">
        <SpriteIcon name="gem" size={40} alt="Gem" />
      </div>
      <div className="gloss-track ms-4 flex h-7 w-auto! flex-1 items-center justify-center me-3">
        <PresetText
          preset="outlinedWhite"
          className="relative ps-6 pe-4 leading-none"
          style={{ fontSize: Math.min(14, roomForText / text.length) }}
        >
          {text}
        </PresetText>
      </div>
      <ShopLink />
    </div>
  );
}
