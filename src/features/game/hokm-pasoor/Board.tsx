/*
 * Renders the hokm table in React around a Phaser canvas. The match state goes one way, from the
 * props through an effect into the scene; the scene answers through callbacks, with a played card
 * or with whether the trump choice is ready. React draws the rest: seats, score strip, trump
 * chooser and winner line. Moves leave through sendMove, and a changed state comes in as props. A
 * fallback table is handed to the canvas host for when the canvas can't run.
 */
import type { Game } from 'phaser';
import { useEffect, useEffectEvent, useState } from 'react';
import { createPortal } from 'react-dom';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { GameCanvasHost } from '#board-kit/canvas/GameCanvasHost.tsx';
import { setCardSkin } from '#cosmetics/cardAtlas.ts';
import type { HokmCardId } from '#rules/hokm/cards.ts';
import { type HokmState, hokmTeamNames } from '#rules/hokm/hokm.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { HokmFallbackTable } from './FallbackTable.tsx';
import type { HokmMoves } from './game.ts';
import { hokmSeatPosition, relativeHokmSeat } from './layout.ts';
import { HokmScoreStrip } from './ScoreStrip.tsx';
import { createHokmGameConfig, syncHokmScene } from './scene.ts';
import { HokmTrumpChooser } from './TrumpChooser.tsx';
import { useHokmSoundDirector } from './useHokmSoundDirector.ts';
import '#board-kit/banner.css';
import './hokm.css';

export { unlockHokmAudio as unlockAudio } from './sounds.ts';
export { HokmTutorial as Tutorial } from './Tutorial.tsx';

type HokmBoardProps = BoardProps<HokmState, HokmMoves>;

/** The players' badges; a crown marks the hakem. */
function Seats({ state, currentUserId, drawSeat, side }: HokmBoardProps & { side: 'top' | 'others' }) {
  return state.players.map((player) => {
    const place = hokmSeatPosition(relativeHokmSeat(player, state.players, currentUserId));
    // The board mounts this twice, with the top seat in a portal of its own, so each copy skips
    // the other's players.
    if ((place === 'top') !== (side === 'top')) return null;
    const isOwn = player.id === currentUserId;
    return (
      <div key={player.id} className={`hokm-seat is-${place} is-${player.team} ${isOwn ? 'is-own' : ''}`}>
        {drawSeat(player.id)}
        {player.id === state.hakemUserId && (
          <SpriteIcon name="owner" size={24} alt="حاکم" className="hokm-crown absolute!" />
        )}
      </div>
    );
  });
}

function WinnerLine({ state: { matchWinnerTeam, status, tricksWonByTeam } }: { state: HokmState }) {
  if (status !== 'finished') return null;
  return (
    <p role="status" dir="rtl" className="board-banner hokm-banner hokm-winner">
      {matchWinnerTeam
        ? `تیم ${hokmTeamNames[matchWinnerTeam]} با ${tricksWonByTeam[matchWinnerTeam]} دست برنده شد.`
        : 'بازی مساوی شد.'}
    </p>
  );
}

export function Board(props: HokmBoardProps) {
  const { state, currentUserId, inputEnabled, playArea, sendMove } = props;
  // The lazy initialiser builds the config once, so re-renders hand the canvas host the same
  // object.
  const [config] = useState(createHokmGameConfig);
  // Null until the canvas host reports its game; the state reaches the scene after that.
  const [game, setGame] = useState<Game | null>(null);
  // Set by the scene, so the chooser waits for it even when the phase is already choosing_trump.
  const [isTrumpChoiceReady, setIsTrumpChoiceReady] = useState(false);
  /** Counts played cards, to send the state to the scene again: it takes back a card that was not sent. */
  const [playCount, setPlayCount] = useState(0);
  useHokmSoundDirector(state, currentUserId);
  // Must be set before the children render: it determines their card images.
  setCardSkin(state.cardThemeItemId);

  // An effect event reads the latest inputEnabled and sendMove, so a change of these needn't
  // restart the sync effect.
  const playCard = useEffectEvent((cardId: string) => {
    if (inputEnabled) sendMove('hokm_pasoor:play', cardId);
    // Counts even a card played while input was closed: that is the one the scene has to take
    // back.
    setPlayCount((count) => count + 1);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a played card asks for the state once more
  useEffect(() => {
    if (!game) return;
    const callbacks = {
      onPlayCard: (cardId: HokmCardId) => playCard(cardId),
      onTrumpChoiceReady: setIsTrumpChoiceReady,
    };
    // Runs again after a played card even if nothing else changed, so the scene must accept the
    // same state more than once.
    syncHokmScene(game, { state, viewerId: currentUserId, callbacks });
  }, [game, state, currentUserId, playCount]);

  return (
    <div className="hokm-table">
      <GameCanvasHost
        key={state.cardThemeItemId ?? 'default'}
        config={config}
        className="hokm-canvas absolute! inset-0 touch-none"
        onReady={setGame}
        fallback={
          <HokmFallbackTable
            state={state}
            currentUserId={currentUserId}
            onChooseTrump={(suit) => sendMove('hokm_pasoor:choose_trump', suit)}
          />
        }
      />
      <Seats {...props} side="others" />
      {playArea &&
        createPortal(
          <>
            <HokmScoreStrip state={state} />
            <Seats {...props} side="top" />
          </>,
          playArea,
        )}
      <WinnerLine state={state} />
      {state.phase === 'choosing_trump' && isTrumpChoiceReady && (
        <HokmTrumpChooser
          isHakem={currentUserId === state.hakemUserId}
          hand={state.myHand}
          onChoose={(suit) => sendMove('hokm_pasoor:choose_trump', suit)}
        />
      )}
    </div>
  );
}
