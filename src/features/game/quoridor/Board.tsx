/*
 * Shows a quoridor match from the viewer's side and turns taps and dropped walls into moves. The
 * state and the moves use the board's own coordinates, while the grid, the pawns and the hand work
 * in display coordinates, so values are converted on each crossing. Each new state is compared
 * with the one handled before it, which yields the sounds and any refused wall to take back. The
 * rule checks here decide what is offered and sent; the pieces are drawn from the state alone.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { type BoardCell, cellKey } from '#rules/boardCell.ts';
import { type QuoridorWall, quoridorBoardSize } from '#rules/quoridor/paths.ts';
import {
  findQuoridorPlayer,
  getLegalPawnMoves,
  getQuoridorSide,
  isWallSlotFree,
  keepsPathsOpen,
  type QuoridorState,
  wallKey,
} from '#rules/quoridor/quoridor.ts';
import { CellGrid } from './CellGrid.tsx';
import { findRefusedWall, getQuoridorChange } from './changes.ts';
import type { QuoridorMoves } from './game.ts';
import { fromDisplayCell, fromDisplayWall, getWallJoins, toDisplayCell, toDisplayWall } from './geometry.ts';
import { HeldWallView } from './HeldWallView.tsx';
import { Pawn } from './Pawn.tsx';
import { playQuoridorSound, preloadQuoridorSounds, useQuoridorMusic } from './sounds.ts';
import { useTurnSound } from './useTurnSound.ts';
import { useWallHand } from './useWallHand.ts';
import { WallControls } from './WallControls.tsx';
import { QuoridorWallView } from './WallView.tsx';
import './quoridor.css';

export { unlockQuoridorAudio as unlockAudio } from './sounds.ts';
export { QuoridorTutorial as Tutorial } from './Tutorial.tsx';

const quoridorWinZoomScale = 2.35;

/** Transform that zooms to the winner's pawn. */
function getWinZoom({ row, col }: BoardCell): string {
  // Distance from the place's centre to the middle of the grid, in percent. With nine cells a
  // side, place 0 gives 50 - 5.56 = 44.44 and place 4 gives 0. The translation is written after
  // the scale, so it counts in unscaled grid sizes.
  const shift = (place: number) => 50 - ((place + 0.5) * 100) / quoridorBoardSize;
  return `scale(${quoridorWinZoomScale}) translate(${shift(col)}%, ${shift(row)}%)`;
}

export function Board({
  state,
  currentUserId,
  matchStarted,
  paused,
  sendMove,
}: BoardProps<QuoridorState, QuoridorMoves>) {
  const grid = useRef<HTMLDivElement>(null);
  // The state that takeState handled last. It is a ref because changing it must not cause a
  // render.
  const shownState = useRef(state);
  /**
   * Walls present at the first render appear without an animation. Walls are only ever added, so these are the first of
   * the list.
   */
  const [wallCountAtMount] = useState(state.walls.length);
  // Someone without a side in this match sees the board from the bottom.
  const viewer = getQuoridorSide(state, currentUserId) ?? 'bottom';
  const self = currentUserId ? findQuoridorPlayer(state, currentUserId) : null;
  const isPlaying = state.status === 'playing';
  // Stays undefined when a finished match has no winner among the players; the board is then not
  // zoomed.
  const winner = isPlaying ? undefined : state.players.find(({ id }) => id === state.matchWinnerUserId);
  const isMyTurn = isPlaying && self !== null && state.currentTurnUserId === self.id;
  const wallsRemaining = self?.wallsRemaining ?? 0;
  const canBuild = isMyTurn && !paused && wallsRemaining > 0;
  // The order matters for cost: paths are examined only for a wall whose slot is free, and neither
  // rule is checked when the viewer may not build.
  const mayStand = (wall: QuoridorWall) =>
    canBuild && isWallSlotFree(state, wall) && keepsPathsOpen(state, wall);

  const hand = useWallHand({
    grid,
    canPickUp: canBuild,
    onPickUp: () => playQuoridorSound('wallPickup'),
    onDrop(displayWall) {
      const wall = fromDisplayWall(displayWall, viewer);
      const isAllowed = mayStand(wall);
      // A refused drop is heard only during the viewer's own turn. If the turn ends in the middle
      // of a drag, the wall is refused silently.
      if (isAllowed) sendMove('quoridor:place_wall', wall);
      else if (isMyTurn) playQuoridorSound('invalidAction');
      return isAllowed;
    },
  });

  // A pawn cannot be moved while a wall is being dragged, so one turn does not send both moves by
  // accident.
  const canMove = isMyTurn && !hand.isDragging;
  // Keys are in display coordinates, like the cells that CellGrid hands to tapCell, so they
  // compare directly; only the cell that is sent is converted back.
  const targets = new Set(
    canMove ? getLegalPawnMoves(state, self.id).map((cell) => cellKey(toDisplayCell(cell, viewer))) : [],
  );
  const tapCell = (cell: BoardCell) => {
    if (targets.has(cellKey(cell))) sendMove('quoridor:move', fromDisplayCell(cell, viewer));
    else playQuoridorSound('invalidAction');
  };

  // As an effect event it reads the current viewer and hand without making them dependencies. On
  // the first run the ref still holds the initial state, so that state is compared with itself.
  const takeState = useEffectEvent(() => {
    const before = shownState.current;
    shownState.current = state;
    const change = getQuoridorChange(before, state);
    // Every change except 'wall' is also the name of its sound.
    if (change) playQuoridorSound(change === 'wall' ? 'wallPlacement' : change);
    const refused = findRefusedWall(before, state);
    if (refused) hand.takeBack(toDisplayWall(refused, viewer));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for every new state
  useLayoutEffect(() => takeState(), [state]);

  useEffect(() => {
    preloadQuoridorSounds();
  }, []);
  useQuoridorMusic(matchStarted && isPlaying && !paused);
  useTurnSound(isMyTurn, matchStarted && !paused);

  const { held, preview } = hand;
  // The same test as for a drop, so the preview's tone agrees with what a drop would do in this
  // state.
  const isPreviewAllowed = preview !== null && mayStand(fromDisplayWall(preview, viewer));
  const walls = state.walls.map((wall) => toDisplayWall(wall, viewer));
  // Placed walls are joined with the preview as well, so their ends already fit it during the
  // drag. The preview itself is joined with the placed walls only.
  const drawnWalls = preview ? [...walls, preview] : walls;

  return (
    <BoardGameFrame
      matchStarted={matchStarted}
      controls={
        <WallControls
          hand={hand}
          wallsRemaining={wallsRemaining}
          isEnabled={canBuild}
          isHidden={!isPlaying}
        />
      }
    >
      <div dir="ltr" className="board-game-sheet quoridor-board" data-won={winner ? '' : undefined}>
        <div
          ref={grid}
          className="quoridor-grid"
          style={{ transform: winner && getWinZoom(toDisplayCell(winner.position, viewer)) }}
        >
          <CellGrid viewer={viewer} targets={targets} canMove={canMove} onTap={tapCell} />
          {state.players.map(({ id, side, position }) => (
            <Pawn
              key={id}
              side={side}
              cell={toDisplayCell(position, viewer)}
              isMover={state.lastMove?.userId === id}
              isWinner={winner?.id === id}
            />
          ))}
          {walls.map((wall, index) => (
            <QuoridorWallView
              key={wallKey(wall)}
              wall={wall}
              appearing={index >= wallCountAtMount}
              {...getWallJoins(wall, drawnWalls)}
            />
          ))}
          {preview && (
            <QuoridorWallView
              wall={preview}
              previewTone={isPreviewAllowed ? 'legal' : 'illegal'}
              {...getWallJoins(preview, walls)}
            />
          )}
        </div>
      </div>
      {held && (
        <HeldWallView
          ref={hand.heldElement}
          held={held}
          isRefused={preview !== null && !isPreviewAllowed}
          onReturned={hand.putAway}
        />
      )}
    </BoardGameFrame>
  );
}
