import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import { ownDrags } from '#ui/motion/ownDrags.ts';
import type { useWallHand } from './useWallHand.ts';
import { QuoridorWallIcon } from './WallView.tsx';

interface WallControlsProps {
  hand: ReturnType<typeof useWallHand>;
  wallsRemaining: number;
  isEnabled: boolean;
  /** Hidden after the match; the bar keeps its space, so that the board does not move. */
  isHidden: boolean;
}

const labels: Record<QuoridorWall['orientation'], string> = {
  horizontal: 'دیوار افقی',
  vertical: 'دیوار عمودی',
};

/** The viewer's remaining walls. */
export function WallControls({ hand, wallsRemaining, isEnabled, isHidden }: WallControlsProps) {
  const wallButton = (orientation: QuoridorWall['orientation']) => (
    <button
      ref={ownDrags}
      type="button"
      className="quoridor-wall-button"
      aria-label={labels[orientation]}
      aria-pressed={hand.isDragging && hand.held?.orientation === orientation}
      // Not `disabled`: the button would lose a drag that is in progress when the turn ends.
      aria-disabled={!isEnabled}
      {...hand.buttonHandlers(orientation)}
    >
      <QuoridorWallIcon orientation={orientation} />
    </button>
  );
  return (
    <div className="quoridor-controls" style={{ visibility: isHidden ? 'hidden' : undefined }}>
      {wallButton('horizontal')}
      <p className="quoridor-wall-count">
        <span>دیوارها</span>
        <strong>{wallsRemaining}</strong>
      </p>
      {wallButton('vertical')}
    </div>
  );
}
