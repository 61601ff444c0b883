/*
 * Shows the level badge and the progress within the current level, with the shop button at the
 * end; all figures come from getXpLevelInfo.
 */
import { getXpLevelInfo } from '#rules/experience.ts';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { ShopLink } from './ShopLink.tsx';

export function XpBar({ xp = 0 }: { xp?: number }) {
  // The bar measures progress inside the level, not the total: 150 of a capacity of 600 gives 150
  // / 600 * 100 = 25 percent. Missing XP counts as 0.
  const { level, currentLevelXp, currentLevelCapacity, progressText } = getXpLevelInfo(xp);
  return (
    <div dir="ltr" className="relative flex h-11 w-42 min-w-0 items-center">
      <div data-collect-target="xp" className="absolute left-0 z-1 flex size-10 items-center justify-center">
        <SpriteIcon name="level" size={40} alt="XP" className="absolute! inset-0" />
        <PresetText preset="levelBadge" className="relative">
          {level}
        </PresetText>
      </div>
      <GlossProgressBar
        value={(currentLevelXp / currentLevelCapacity) * 100}
        label={progressText}
        className="w-full px-4!"
        labelClassName="text-xs!"
      />
      <ShopLink />
    </div>
  );
}
