/*
 * Renders a gem icon followed by an amount, left to right even inside Persian text.
 */
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';

export function GemPrice({ gems, size = 18 }: { gems: number; size?: number }) {
  return (
    <span dir="ltr" className="inline-flex items-center gap-1">
      <SpriteIcon name="gem" size={size} />
      {gems}
    </span>
  );
}
