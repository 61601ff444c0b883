import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { sessionStore } from '#core/session/store.ts';
import type { CastleCelebration } from '../castle/useCastleCelebration.ts';
import { ArenaHeader } from './ArenaHeader.tsx';
import { useCollectors } from './useCollectors.ts';

interface HomeCastleProps {
  celebration: CastleCelebration;
  hideLogo: boolean;
  onClick: () => void;
}

/** A component of its own, as the miners' countdown renders it every second. */
export function HomeCastle({ celebration, hideLogo, onClick }: HomeCastleProps) {
  const { castleLevel, xpMinerLevel, gemMinerLevel } = useStore(
    sessionStore,
    useShallow(({ user }) => ({
      castleLevel: user?.castleLevel ?? 1,
      xpMinerLevel: user?.xpMinerLevel ?? 0,
      gemMinerLevel: user?.gemMinerLevel ?? 0,
    })),
  );
  const { status, collect } = useCollectors();
  const { phase, fromLevel, toLevel, revealOpacity } = celebration;
  const isIdle = phase === 'idle';
  return (
    <ArenaHeader
      hideLogo={hideLogo}
      level={isIdle ? castleLevel : fromLevel}
      revealLevel={phase === 'reveal' ? toLevel : null}
      revealOpacity={revealOpacity}
      celebrationMode={!isIdle}
      xpMinerLevel={xpMinerLevel}
      gemMinerLevel={gemMinerLevel}
      canCollectGem={status?.canCollectGem}
      canCollectXp={status?.canCollectXp}
      gemSecondsLeft={status?.gemSecondsLeft}
      xpSecondsLeft={status?.xpSecondsLeft}
      onCollectGem={() => void collect('gem')}
      onCollectXp={() => void collect('xp')}
      onClick={onClick}
    />
  );
}
