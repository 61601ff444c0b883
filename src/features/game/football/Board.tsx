/*
 * Shows a football match as a Phaser canvas with React overlays for seats, score, power, goals and
 * the choice of formation. The state goes into the scene through `syncFootballScene`, and the
 * scene answers through callbacks: `onUiChange` fills the local `ui` state that the overlays draw
 * from, and `onShoot` becomes a move. The canvas is mounted only after the pictures have loaded,
 * and syncing waits until the canvas host has handed over the game.
 */
import type { Game } from 'phaser';
import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { GameCanvasHost } from '#board-kit/canvas/GameCanvasHost.tsx';
import { developerOptionsStore } from '#board-kit/developerOptions.ts';
import { GameFlashOverlay } from '#board-kit/GameFlashOverlay.tsx';
import type { FootballPlayer, FootballState } from '#rules/football/football.ts';
import { FootballFormationChooser } from './FormationChooser.tsx';
import type { FootballMoves } from './game.ts';
import { preloadFootballAssets } from './media.ts';
import type { FootballSceneCallbacks, FootballUiSummary } from './pitch.ts';
import { ScorePill } from './ScorePill.tsx';
import { createFootballGameConfig, footballSceneKey, syncFootballScene } from './scene.ts';
import type { FootballGoalFlash } from './shots/playback.ts';
import { useTurnSounds } from './useTurnSounds.ts';
import '#board-kit/banner.css';
import './football.css';

export { primeFootballAudio as unlockAudio } from './media.ts';

const defaultFootballUi: FootballUiSummary = {
  power: 0,
  dragging: false,
  busy: false,
  goalFlash: null,
  myGoals: 0,
  oppGoals: 0,
  isMyTurn: false,
};

function subtitleOf({ foul, mine }: FootballGoalFlash) {
  // A foul decides the subtitle whichever side it counts for; `mine` matters only without one.
  if (foul) return 'گل با تک‌ضربه';
  return mine ? 'GOAL' : 'CONCEDED';
}

/** False until the pictures are there; the scene has to wait for them. */
function useFootballAssets() {
  const [areReady, setAreReady] = useState(false);
  useEffect(() => {
    let isMounted = true;
    preloadFootballAssets().then(() => {
      // The board may be gone before the pictures have loaded; its state is then left alone.
      if (isMounted) setAreReady(true);
    });
    return () => {
      isMounted = false;
    };
  }, []);
  return areReady;
}

/** The viewer is on the left, like the own goals in the score. */
function Seats({ currentUserId, drawSeat, state }: BoardProps<FootballState, FootballMoves>) {
  const isMine = ({ id }: FootballPlayer) => Number(id === currentUserId);
  // Sorts a copy, since `sort` would reorder the array inside the state. The viewer counts 1 and
  // the other player 0, which puts the viewer first; for a spectator all are 0 and the order
  // stays.
  const players = [...state.players].sort((first, second) => isMine(second) - isMine(first));
  return (
    <div dir="ltr" className="football-seats">
      {players.map(({ id }) => (
        <div key={id}>{drawSeat(id)}</div>
      ))}
    </div>
  );
}

export function Board(props: BoardProps<FootballState, FootballMoves>) {
  const { state, currentUserId, inputEnabled, matchStarted, paused, resultShown, sendMove } = props;
  // The function itself is passed, so React calls it for the first render only and the host keeps
  // getting the same config object.
  const [config] = useState(createFootballGameConfig);
  const [game, setGame] = useState<Game | null>(null);
  const [ui, setUi] = useState(defaultFootballUi);
  const areAssetsReady = useFootballAssets();
  const { dragging, goalFlash, power } = ui;
  const showsColliders = useStore(developerOptionsStore, ({ football }) => football.showColliders);
  useTurnSounds(state, currentUserId);

  // Effect events see the props of the latest render, so the scene can ask about input and pause
  // at any time without a new sync when only those change.
  const shoot = useEffectEvent<FootballSceneCallbacks['onShoot']>((shot) => sendMove('football:shoot', shot));
  const isInputEnabled = useEffectEvent(() => inputEnabled);
  const isPaused = useEffectEvent(() => paused);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the scene is drawn anew with other developer options
  useEffect(() => {
    // There is no game until `onReady` delivers it; setting it runs this effect again with the
    // current state.
    if (!game) return;
    const callbacks: FootballSceneCallbacks = {
      onShoot: (shot) => shoot(shot),
      onUiChange: setUi,
      isInputEnabled: () => isInputEnabled(),
      isPaused: () => isPaused(),
    };
    syncFootballScene(game, { state, viewerId: currentUserId, callbacks });
  }, [game, state, currentUserId, showsColliders]);

  useEffect(() => {
    if (!dragging) return;
    // Marks the body for the length of a drag. The cleanup takes the mark away when the drag ends,
    // and also when the board is unmounted in the middle of one.
    document.body.dataset.footballDragging = '1';
    return () => {
      delete document.body.dataset.footballDragging;
    };
  }, [dragging]);

  return (
    <div className="football-board">
      {areAssetsReady && (
        <GameCanvasHost
          config={config}
          className="football-canvas absolute! inset-y-0 touch-none"
          readinessSceneKey={footballSceneKey}
          onReady={setGame}
        />
      )}
      <Seats {...props} />
      <ScorePill {...ui} />
      <div className="football-power" data-shown={dragging || undefined} aria-hidden>
        <div style={{ scale: `${power} 1` }} />
      </div>
      {goalFlash && !resultShown && (
        <GameFlashOverlay
          text={goalFlash.text}
          subtitle={subtitleOf(goalFlash)}
          tone={goalFlash.mine ? 'positive' : 'negative'}
          className="z-20"
        />
      )}
      {matchStarted && (
        <FootballFormationChooser
          state={state}
          currentUserId={currentUserId}
          onChoose={(formationId) => sendMove('football:choose_formation', formationId)}
        />
      )}
    </div>
  );
}
