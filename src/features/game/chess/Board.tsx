/*
 * Puts the chess board together from two hooks and several drawing layers. useChessHand turns
 * pointer input into selections, drags and finished moves, while useChessMoves supplies the board
 * to show, the sliding pieces, the trails and the checkmate scene. A finished move is first
 * predicted locally and then sent, and until the answer arrives the viewer cannot move again. The
 * layers get squares as the viewer sees them, so squares of the rules are converted where needed.
 */
import { useEffect, useRef } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { cellKey } from '#rules/boardCell.ts';
import type { ChessState } from '#rules/chess/chess.ts';
import { findKing } from '#rules/chess/pieces.ts';
import { mateVariables } from './checkmateCinematic.ts';
import { DragGhost, type DragGhostHandle } from './DragGhost.tsx';
import { GlowLayer } from './GlowLayer.tsx';
import type { ChessMoves } from './game.ts';
import { getChessTargetHighlights, noHighlights } from './highlights.ts';
import { MateOverlay } from './MateOverlay.tsx';
import { PromotionDialog } from './PromotionDialog.tsx';
import { SlidingPieces } from './SlidingPieces.tsx';
import { SquareGrid } from './SquareGrid.tsx';
import { chessAtlasStyle, grassSkinItemId, useChessAtlasUrl } from './skins.ts';
import { preloadChessSounds, useChessMusic } from './sounds.ts';
import { getChessColor, toDisplaySquare } from './squares.ts';
import { useChessHand } from './useChessHand.ts';
import { useChessMoves } from './useChessMoves.ts';
import './chess.css';

export { ChessTutorial as Tutorial } from './Tutorial.tsx';

export function Board({
  state,
  currentUserId,
  matchStarted,
  paused,
  sendMove,
}: BoardProps<ChessState, ChessMoves>) {
  const boardElement = useRef<HTMLDivElement>(null);
  const frameElement = useRef<HTMLDivElement>(null);
  const ghost = useRef<DragGhostHandle>(null);
  const atlasUrl = useChessAtlasUrl(state.skinItemId);
  const grassSkin = state.skinItemId === grassSkinItemId;
  const isPlaying = state.status === 'playing' && !paused;
  const color = getChessColor(state, currentUserId);
  // A spectator has no colour and sees the board from White's side.
  const viewer = color ?? 'white';
  const moves = useChessMoves(state, viewer, boardElement, frameElement);
  // The null check matters: without it, a visitor without an id would match a state in which
  // nobody is to move.
  const isMyTurn =
    isPlaying &&
    !moves.isAwaitingAnswer &&
    currentUserId !== null &&
    currentUserId === state.currentTurnUserId;
  const hand = useChessHand({
    state,
    color,
    viewer,
    isMyTurn,
    boardElement,
    // The ghost is moved through its handle, so following the pointer does not render the whole
    // board.
    moveGhost: (at) => ghost.current?.move(at),
    onMove(move, heldAt) {
      // The prediction comes before sending, so the piece is shown on its new square without
      // waiting for the server.
      if (color) moves.predictMove(move, color, heldAt);
      sendMove('chess:move', move);
    },
    // A piece that is let go without a move slides back. Both ends of the slide are its home
    // square, so only heldAt tells where it was released.
    onReturn: ({ from, piece }, heldAt) => {
      const home = toDisplaySquare(from, viewer);
      moves.slide({ key: `${cellKey(from)}-home`, piece, from: home, to: home, heldAt });
    },
  });
  const { cinematic, slides } = moves;
  const { drag, selected } = hand;

  useEffect(() => {
    preloadChessSounds();
  }, []);
  useChessMusic(matchStarted && isPlaying);

  const targets =
    selected && color && isMyTurn ? getChessTargetHighlights(state, color, selected, viewer) : noHighlights;
  // Squares whose piece is drawn by another layer: the targets of slides, the mating move and the
  // origin of a drag. The grid needs them so that no piece appears twice. Only the origin of the
  // drag is a square of the rules and has to be converted for a viewer who plays Black.
  const emptied = new Set(
    [
      ...slides.map(({ to }) => to),
      ...(cinematic ? [cinematic.move.to] : []),
      ...(drag ? [toDisplaySquare(drag.from, viewer)] : []),
    ].map(cellKey),
  );
  const { checkedColor } = state;
  // While an answer is awaited, the state still describes the position before the predicted move,
  // so its check is not marked.
  const checkedKing = checkedColor && !moves.isAwaitingAnswer ? findKing(state.board, checkedColor) : null;
  const look = { atlasUrl, grassSkin };

  // Until the atlas has a URL the board is hidden by visibility, which keeps its size and its ref
  // intact. The ghost's key is the square it came from, so a drag from another square mounts a new
  // one. The promotion dialog also depends on isMyTurn, and a pause or the end of the turn closes
  // it even with a choice pending.
  return (
    <BoardGameFrame
      ref={frameElement}
      matchStarted={matchStarted}
      className="chess-forest"
      style={mateVariables(cinematic)}
      data-checkmate={cinematic ? '' : undefined}
    >
      <div
        ref={boardElement}
        dir="ltr"
        className="chess-board"
        style={{
          visibility: atlasUrl ? undefined : 'hidden',
          transformOrigin: cinematic?.cameraOrigin,
        }}
        {...hand.handlers}
      >
        <div className="chess-layer chess-board-picture" style={chessAtlasStyle(atlasUrl)} />
        <GlowLayer targets={targets} trails={moves.trails} onTrailEnd={moves.endTrail} />
        <div className="chess-layer chess-grid">
          <SquareGrid
            {...look}
            board={moves.board}
            viewer={viewer}
            color={color}
            isMyTurn={isMyTurn}
            selected={selected}
            checkedKing={checkedKing}
            emptied={emptied}
          />
        </div>
        {slides.length > 0 && (
          <SlidingPieces {...look} pieces={slides} onEnd={() => moves.endSlides(slides)} />
        )}
        {drag && <DragGhost key={cellKey(drag.from)} ref={ghost} {...look} drag={drag} />}
      </div>
      {cinematic && <MateOverlay {...look} cinematic={cinematic} />}
      <PromotionDialog
        open={hand.promotion !== null && color !== null && isMyTurn}
        color={viewer}
        atlasUrl={atlasUrl}
        onChoose={hand.choosePromotion}
        onClose={hand.cancelPromotion}
      />
    </BoardGameFrame>
  );
}
