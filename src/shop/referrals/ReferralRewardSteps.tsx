/*
 * Draws the reward steps as a progress bar above a grid of cards, one card for each reward. It
 * computes no progress of its own: the caller passes the fill ratio, and the flags of each reward
 * choose the look of its card.
 */
import type { ReferralReward } from '#rules/records/shop.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

/**
 * The fill ratio comes separately because the bar gives each step the same length; invitedCount
 * serves only as the text in the heading.
 */
interface ReferralRewardStepsProps {
  invitedCount: number;
  rewards: readonly ReferralReward[];
  /** 0 to 1. */
  fillRatio: number;
}

/**
 * Claimed is tested first, so a reward that is both unlocked and claimed gets the claimed look.
 */
function lookOf({ claimed, unlocked }: ReferralReward) {
  if (claimed) return 'bg-[#d3f2c4] shadow-[inset_0_-3px_0_#a5da8e]';
  if (unlocked) return 'bg-[#ffe08a] shadow-[inset_0_-3px_0_#eeb93a]';
  return 'bg-white/70 shadow-[inset_0_-3px_0_rgb(160_110_40/14%)]';
}

export function ReferralRewardSteps({ invitedCount, rewards, fillRatio }: ReferralRewardStepsProps) {
  // Whole percent, for both the width and the accessible value: 0.375 becomes 38. At 0 the border
  // is dropped as well.
  const percent = Math.round(fillRatio * 100);
  return (
    <section>
      <h3 className="flex items-baseline justify-between font-display text-xl">
        پله‌های جایزه
        <span className="font-sans text-base font-extrabold text-[#1a5f9e]">{invitedCount} نفر</span>
      </h3>
      <div className="gloss-track mt-1.5 h-5">
        <div
          role="progressbar"
          aria-label="پله‌های جایزه"
          aria-valuenow={percent}
          className={joinClasses('gloss-fill duration-500!', percent === 0 && 'border-0!')}
          style={{ width: `${percent}%` }}
        />
      </div>
      <ol className="mt-2 grid grid-cols-4 gap-1.5">
        {rewards.map((reward) => (
          <li
            key={reward.invites}
            className={joinClasses(
              'flex min-w-0 flex-col items-center rounded-xl px-1 pt-1.5 pb-2 text-center',
              lookOf(reward),
            )}
          >
            <span className="text-sm font-extrabold">{reward.invites} نفر</span>
            <SpriteIcon name="gem" size={30} className="my-1" />
            <span className="font-display text-xl leading-6">{reward.gems}</span>
            {reward.claimed && <span className="text-xs font-extrabold text-[#23701a]">گرفته شد</span>}
          </li>
        ))}
      </ol>
    </section>
  );
}
