import type { Game } from 'phaser';
import { useEffect, useEffectEvent, useState } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { GameCanvasHost } from '#board-kit/canvas/GameCanvasHost.tsx';
import type { UserId } from '#rules/records/ids.ts';
import type { TicTacToeState } from '#rules/tic-tac-toe/ticTacToe.ts';
import { TicTacToeFallbackBoard } from './FallbackBoard.tsx';
import type { TicTacToeMoves } from './game.ts';
import { createTicTacToeGameConfig, syncTicTacToeScene } from './scene.ts';

export { TicTacToeTutorial as Tutorial } from './Tutorial.tsx';

export interface TicTacToeBoardProps {
  state: TicTacToeState;
  currentUserId: UserId | null;
  onCellClick: (row: number, col: number) => void;
}

function TicTacToeBoardHost({ state, currentUserId, onCellClick }: TicTacToeBoardProps) {
  const [config] = useState(createTicTacToeGameConfig);
  const [game, setGame] = useState<Game | null>(null);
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

export function Board({
  state,
  currentUserId,
  matchStarted,
  paused,
  sendMove,
}: BoardProps<TicTacToeState, TicTacToeMoves>) {
  return (
    <BoardGameFrame matchStarted={matchStarted}>
      <div className="size-full overflow-hidden rounded-[2rem] bg-slate-50 shadow-[0_6px_0_#c3cfdd,0_16px_28px_rgb(16_41_77/0.45)]">
        <TicTacToeBoardHost
          state={state}
          // While paused nobody can play.
          currentUserId={paused ? null : currentUserId}
          onCellClick={(row, col) => sendMove('tic_tac_toe:place', { row, col })}
        />
      </div>
    </BoardGameFrame>
  );
}
