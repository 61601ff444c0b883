import type { KeyboardEvent, MouseEvent } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { CastleMiner } from './CastleMiner.tsx';
import { castleBaseImage, castleImageForLevel } from './castleImages.ts';

export interface CastleViewProps {
  level: number;
  /** A level whose castle fades in over the current one while `revealOpacity` goes from 0 to 1. */
  revealLevel?: number | null;
  revealOpacity?: number;
  /** Shows the castle alone: no miners, not clickable. */
  celebrationMode?: boolean;
  xpMinerLevel?: number;
  gemMinerLevel?: number;
  onClick?: () => void;
  className?: string;
  canCollectGem?: boolean;
  canCollectXp?: boolean;
  gemSecondsLeft?: number;
  xpSecondsLeft?: number;
  onCollectGem?: () => void;
  onCollectXp?: () => void;
  hideBase?: boolean;
}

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
  const press = (event: MouseEvent) => {
    const isOnMiner = event.target instanceof Element && event.target.closest('[data-miner-tooltip]');
    if (!celebrationMode && !isOnMiner) onClick?.();
  };
  const pressKey = (event: KeyboardEvent) => {
    // Ignores keys that were pressed on a miner's button.
    if (celebrationMode || event.target !== event.currentTarget) return;
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    onClick?.();
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a button element cannot hold the miners' buttons.
    <div
      role="button"
      aria-label="ارتقای قلعه"
      tabIndex={celebrationMode ? -1 : 0}
      dir="ltr"
      className={joinClasses('relative', className)}
      onClick={press}
      onKeyDown={pressKey}
    >
      {!hideBase && (
        <AssetImage src={castleBaseImage} draggable={false} className="castle-base absolute inset-0 w-full" />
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
