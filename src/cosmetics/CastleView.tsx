/*
 * Stacks the castle's pictures inside one button and sets the two miners beside it. During a
 * level-up the next castle lies over the current one, and the caller drives its opacity. The view
 * holds no state: levels, remaining seconds and collect handlers pass straight through to the
 * miners.
 */
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { CastleMiner } from './CastleMiner.tsx';
import { castleBaseImage, castleImageForLevel } from './castleImages.ts';

export interface CastleViewProps {
  level: number;
  /** A level whose castle fades in over the current one while `revealOpacity` goes from 0 to 1. */
  revealLevel?: number | null;
  /**
   * Stays 0 unless given, so `revealLevel` alone shows nothing new. The picture eases to each new
   * value over 900 ms.
   */
  revealOpacity?: number;
  /** Shows the castle alone: no miners, not clickable. */
  celebrationMode?: boolean;
  /**
   * Goes to CastleMiner, which draws nothing when there is no image for the level.
   */
  xpMinerLevel?: number;
  gemMinerLevel?: number;
  /**
   * Ignored in `celebrationMode`, where the button also leaves the tab order.
   */
  onClick?: () => void;
  className?: string;
  canCollectGem?: boolean;
  canCollectXp?: boolean;
  gemSecondsLeft?: number;
  xpSecondsLeft?: number;
  onCollectGem?: () => void;
  onCollectXp?: () => void;
  /**
   * Leaves out only the ground picture. The layout keeps its height, because the castle picture is
   * the one in normal flow.
   */
  hideBase?: boolean;
}

/**
 * The second castle needs a `revealLevel` that is neither 0 nor equal to `level`: with 3 and 4
 * both are drawn, with 4 and 4 only one. The miners are siblings of the castle button, since HTML
 * allows no button inside a button, and their z-20 keeps them above the castle's z-10.
 */
export function CastleView({
  level,
  revealLevel,
  revealOpacity = 0,
  celebrationMode = false,
  xpMinerLevel = 0,
  gemMinerLevel = 0,
  onClick,
  className,
  canCollectGem = false,
  canCollectXp = false,
  gemSecondsLeft = 0,
  xpSecondsLeft = 0,
  onCollectGem,
  onCollectXp,
  hideBase = false,
}: CastleViewProps) {
  return (
    <div dir="ltr" className={joinClasses('relative', className)}>
      <button
        type="button"
        aria-label="ارتقای قلعه"
        tabIndex={celebrationMode ? -1 : 0}
        className="block w-full"
        onClick={celebrationMode ? undefined : onClick}
      >
        {!hideBase && (
          <AssetImage
            src={castleBaseImage}
            draggable={false}
            className="castle-base absolute inset-0 w-full"
          />
        )}
        <AssetImage
          src={castleImageForLevel(level)}
          alt="Castle"
          draggable={false}
          className="relative z-10 block w-full"
        />
        {revealLevel && revealLevel !== level ? (
          <AssetImage
            src={castleImageForLevel(revealLevel)}
            draggable={false}
            className="absolute inset-0 z-10 w-full transition-opacity duration-900 ease-in-out"
            style={{ opacity: revealOpacity }}
          />
        ) : null}
      </button>
      {!celebrationMode && (
        <>
          <CastleMiner
            type="xp"
            level={xpMinerLevel}
            secondsLeft={xpSecondsLeft}
            canCollect={canCollectXp}
            onCollect={onCollectXp}
          />
          <CastleMiner
            type="gem"
            level={gemMinerLevel}
            secondsLeft={gemSecondsLeft}
            canCollect={canCollectGem}
            onCollect={onCollectGem}
          />
        </>
      )}
    </div>
  );
}
