/*
 * Draws the level that belongs to an amount of experience points as a number over a sprite. The
 * level is derived from the score on each render, so callers pass points and not a level. The
 * sprite fills the box absolutely, and the positioned text after it is painted on top.
 */
import { getXpLevelInfo } from '#rules/experience.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';

const sizes = {
  sm: { box: 'size-7', fontSize: 9 },
  lg: { box: 'size-11', fontSize: 15 },
} as const;

interface LevelBadgeProps {
  /** Experience points: the player's total, or those of one game. */
  score: number;
  size?: keyof typeof sizes;
  className?: string;
}

export function LevelBadge({ score, size = 'sm', className }: LevelBadgeProps) {
  // Box and font size are picked together, so a new size needs both.
  const { box, fontSize } = sizes[size];
  return (
    <span
      className={joinClasses(
        'pointer-events-none relative inline-flex items-center justify-center',
        box,
        className,
      )}
    >
      <SpriteIcon name="level" fill className="absolute! inset-0" />
      <PresetText preset="levelBadge" className="relative" style={{ fontSize }}>
        {getXpLevelInfo(score).level}
      </PresetText>
    </span>
  );
}
