/*
 * Puts the tic-tac-toe board into the common game frame and connects it with the Phaser scene.
 * State flows down through an effect that syncs the scene once the canvas has reported its game;
 * taps come back as a row and column and leave as a move. If the canvas fails, plain buttons take
 * the same props. The line with the viewer's mark is ordinary HTML laid over the lower edge.
 */
import type { Game } from 'phaser';
import { useEffect, useEffectEvent, useState } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { GameCanvasHost } from '#board-kit/canvas/GameCanvasHost.tsx';
import type { UserId } from '#rules/records/ids.ts';
import { getTicTacToeMark, type TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { TicTacToeFallbackBoard } from './FallbackBoard.tsx';
import { markTicTacToeTurn, type TicTacToeMoves } from './game.ts';
import { createTicTacToeGameConfig, syncTicTacToeScene } from './scene.ts';

export { TicTacToeTutorial as Tutorial } from './Tutorial.tsx';

export interface TicTacToeBoardProps {
  state: TicTacToeState;
  /**
   * Null for a spectator, and for everyone while the match is paused.
   */
  currentUserId: UserId | null;
  onCellClick: (row: number, col: number) => void;
}

function TicTacToeBoardHost({ state, currentUserId, onCellClick }: TicTacToeBoardProps) {
  // The initializer runs once per mount, so the host gets the same config object on every render.
  const [config] = useState(createTicTacToeGameConfig);
  const [game, setGame] = useState<Game | null>(null);
  // Calls the latest handler without being a dependency. `Board` passes a new arrow function on
  // each render, which would otherwise sync the scene each time.
  const playCell = useEffectEvent(onCellClick);

  useEffect(() => {
    if (game) syncTicTacToeScene(game, state, currentUserId, ({ row, col }) => playCell(row, col));
  }, [game, state, currentUserId]);

  return (
    <GameCanvasHost
      config={config}
      className="size-full"
      onReady={setGame}
      fallback={
        <TicTacToeFallbackBoard state={state} currentUserId={currentUserId} onCellClick={onCellClick} />
      }
    />
  );
}

/** Under the grid: the viewer's mark and whose turn it is. */
function OwnMark({ state, currentUserId }: Pick<TicTacToeBoardProps, 'state' | 'currentUserId'>) {
  const mark = currentUserId && getTicTacToeMark(state, currentUserId);
  // Spectators have no mark, so they see no line at all.
  if (!mark) return null;
  const turn = markTicTacToeTurn(state);
  // The scene's grid takes 0.8 of the shorter canvas side, which leaves at least a tenth of the
  // height below it for this strip. It lets pointer events through to the board.
  return (
    <p
      role="status"
      dir="rtl"
      className="pointer-events-none absolute inset-x-0 bottom-0 flex h-[10%] items-center justify-center gap-1.5 text-sm font-bold text-slate-900"
    >
      علامت تو
      <b dir="ltr" className={`text-xl leading-none font-black ${mark === 'O' ? 'text-red-500' : ''}`}>
        {mark}
      </b>
      {state.status === 'playing' && turn && (
        <span
          className={`ms-2 rounded-full px-3 py-0.5 ${turn.playerId === currentUserId ? 'bg-sky-600 text-white' : 'bg-slate-200'}`}
        >
          {turn.playerId === currentUserId ? 'نوبت توست' : 'نوبت حریف است'}
        </span>
      )}
    </p>
  );
}

export function Board({
  state,
  currentUserId,
  matchStarted,
  paused,
  sendMove,
}: BoardProps<TicTacToeState, TicTacToeMoves>) {
  return (
    <BoardGameFrame matchStarted={matchStarted}>
      <div className="board-game-sheet absolute inset-0 overflow-clip bg-slate-50">
        <TicTacToeBoardHost
          state={state}
          // While paused nobody can play.
          currentUserId={paused ? null : currentUserId}
          onCellClick={(row, col) => sendMove('tic_tac_toe:place', { row, col })}
        />
        <OwnMark state={state} currentUserId={currentUserId} />
      </div>
    </BoardGameFrame>
  );
}
