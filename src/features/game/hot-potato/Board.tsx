/*
 * Renders the game: the 3D view, name labels projected over it, the round and survivor chips, the
 * countdown and the throw button. The received state passes through the presentation, and the view
 * and texts show its result, while the fuse, the intro and the throw are judged by the received
 * state itself. Flags that depend on time are read from the game clock at short intervals and
 * cause a render when they change. The throw button appears once the two states agree and the
 * viewer may throw.
 */
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { useStore } from 'zustand';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { developerOptionsStore } from '#board-kit/developerOptions.ts';
import { ActionButton } from '#board-kit/realtime/arena/ActionButton.tsx';
import { ScreenLabelProjector } from '#board-kit/ScreenLabelProjector.tsx';
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { getGameNow, getTravelMs } from '#core/match/clock.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import { canThrowArrive, computeHotPotatoFuse, getHotPotatoIntroPhase } from './fuse.ts';
import type { HotPotatoMoves } from './game.ts';
import './hotPotato.css';
import { presentedState } from './presentation.ts';
import { placePlayers } from './ring.ts';
import { CameraRig } from './scene/cameraRig.ts';
import { HotPotatoView } from './scene/HotPotatoView.tsx';
import { hotPotatoMusic, preloadHotPotatoSounds, unlockHotPotatoAudio } from './sounds.ts';
import { usePresentation } from './usePresentation.ts';
import { useThrow } from './useThrow.ts';

export const unlockAudio = unlockHotPotatoAudio;

const clockMs = 50;

/**
 * Stays outside the hook so that React gets the same function at each render and does not restart
 * the interval.
 */
function watchClock(onTick: () => void) {
  const timer = setInterval(onTick, clockMs);
  return () => clearInterval(timer);
}

/** The match's clock does not run for itself: this renders again when what `read` returns has changed. */
const useGameClock = <Value extends number | boolean | null>(read: (now: number) => Value): Value =>
  useSyncExternalStore(watchClock, () => read(getGameNow()));

export function Board(props: BoardProps<HotPotatoState, HotPotatoMoves>) {
  const { currentUserId, matchStarted, nameByPlayerId, quality, sendMove, state } = props;
  const presentation = usePresentation(state);
  const shown = presentedState(state, presentation);
  const { players, status } = shown;
  const isPlaying = status === 'playing';
  // Holds the holder's id, not a flag, and is null while the bomb is in flight.
  const hasBomb = !presentation.flight && isPlaying ? shown.bombHolderUserId : null;

  const [camera] = useState(() => new CameraRig());
  const [labelRefs] = useState(() => new Map<string, HTMLElement>());
  const seats = useMemo(() => placePlayers(players), [players]);
  // Where a player has no seat, no label is placed. Living players get full opacity, dead ones a
  // lower label at 0.42, and the winner 0 once play has ended.
  const anchors = players.flatMap(({ id, isAlive }) => {
    const seat = seats.get(id);
    const position = seat && ([seat.x, isAlive ? 1.88 : 1.25, seat.z] as const);
    // The camera goes to the winner, whose name is then written above him by the page.
    const isNamed = isPlaying || id !== shown.matchWinnerUserId;
    return position ? [{ id, position, opacity: isNamed ? (isAlive ? 1 : 0.42) : 0 }] : [];
  });

  useEffect(() => void preloadHotPotatoSounds(), []);
  useMusicLoop(hotPotatoMusic.url, hotPotatoMusic.gain, matchStarted && isPlaying);

  // Values read here must be numbers, booleans or null: React compares successive readings by
  // identity, and a fresh object would count as a change at every reading.
  const fuseStarted = useGameClock((now) => computeHotPotatoFuse(state, now).fuseStarted);
  // The travel time is asked for at every reading, so a changed value can hide the button before
  // the fuse ends.
  const canArrive = useGameClock((now) => canThrowArrive(state, now, getTravelMs()));
  const countdown = useGameClock((now) => getHotPotatoIntroPhase(state, now).countdown);
  const [isThrown, throwBomb] = useThrow(state, () => sendMove('hot_potato:throw'));
  // The test shown === state compares objects, so presentedState must hand back the received
  // object itself once nothing is left to present, or the button would not appear.
  const canThrow =
    fuseStarted &&
    canArrive &&
    hasBomb !== null &&
    hasBomb === currentUserId &&
    players.some(({ id, isAlive }) => id === currentUserId && isAlive) &&
    shown === state &&
    !isThrown;

  const showsBombTimer = useStore(
    developerOptionsStore,
    ({ developerMode, hotPotato }) => developerMode && hotPotato.showBombTimer,
  );
  const blur = getGraphicsProfile(quality).backdropBlur ? 'backdrop-blur-sm' : '';
  return (
    <div
      data-bomb-timer={showsBombTimer || undefined}
      className="hot-potato-board relative size-full touch-none select-none overflow-hidden bg-[#6aa8cc]"
    >
      <HotPotatoView
        state={shown}
        currentUserId={currentUserId}
        seats={seats}
        presentation={presentation}
        quality={quality}
        camera={camera}
      >
        <ScreenLabelProjector anchors={anchors} labelRefs={labelRefs} />
      </HotPotatoView>

      <div className="pointer-events-none absolute inset-0 isolate overflow-hidden">
        {players.map((player) => (
          <span
            key={player.id}
            dir="auto"
            ref={(label) => {
              // The cleanup returned below takes the label out of the map again, so the projector
              // does not move elements that are gone.
              if (!label) return;
              labelRefs.set(player.id, label);
              return () => void labelRefs.delete(player.id);
            }}
            data-own={player.id === currentUserId || undefined}
            data-holder={player.id === hasBomb || undefined}
            data-dead={!player.isAlive || undefined}
            className={`hot-potato-name ${blur}`}
          >
            {nameByPlayerId.get(player.id)?.trim() || player.userId}
          </span>
        ))}
      </div>

      {/* Beside the second row of badges, where there is one. */}
      <div className="pointer-events-none absolute inset-x-3 top-[calc(env(safe-area-inset-top,0px)+10rem)] flex justify-between">
        <span className={`hot-potato-chip ${blur}`}>راند {shown.currentRound}</span>
        <span className="hot-potato-chip">زنده {players.filter(({ isAlive }) => isAlive).length}</span>
      </div>

      {canThrow && (
        <ActionButton text="انداختن بمب" color="red" className="hot-potato-throw" onPress={throwBomb} />
      )}
      {countdown !== null && (
        <output key={countdown} className="hot-potato-countdown">
          {countdown}
        </output>
      )}
    </div>
  );
}
