import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { ChessLastMove, ChessState } from '#rules/chess/chess.ts';
import { type ChessMove, listChessMoves, playChessMove } from '#rules/chess/match.ts';
import { type ChessBoard, type ChessColor, findKing, oppositeChessColor } from '#rules/chess/pieces.ts';
import {
  type ChessMateCinematic,
  checkmateCinematicMs,
  getCheckmateCinematic,
} from './checkmateCinematic.ts';
import { type ChessMoveTrail, createMoveTrail } from './highlights.ts';
import {
  type ChessSlidingPiece,
  getMoveKey,
  getMovingPieces,
  getReturningPieces,
  type HeldPlace,
} from './slides.ts';
import { playChessSound } from './sounds.ts';
import { toDisplaySquare } from './squares.ts';

/** The viewer's own move, shown until the server confirms or refuses it. */
interface PredictedMove {
  /** The state on which the move was made; any other state is the server's answer. */
  playedOn: ChessState;
  board: ChessBoard;
  moving: ChessSlidingPiece[];
  /** No sound and no glow yet, as the server may report a checkmate. */
  isSilent: boolean;
}

/** Animates the pieces between two states. */
export function useChessMoves(
  state: ChessState,
  viewer: ChessColor,
  boardElement: RefObject<HTMLElement | null>,
  frameElement: RefObject<HTMLElement | null>,
) {
  const [foreseen, setForeseen] = useState<PredictedMove | null>(null);
  const [slides, setSlides] = useState<readonly ChessSlidingPiece[]>([]);
  const [trails, setTrails] = useState<readonly ChessMoveTrail[]>([]);
  const [cinematic, setCinematic] = useState<ChessMateCinematic | null>(null);
  const trailCount = useRef(0);
  /** The last move of the first state is not animated. */
  const seenMove = useRef(getMoveKey(state.lastMove));
  const awaited = foreseen?.playedOn === state ? foreseen : null;

  const announce = (move: ChessLastMove, isMate: boolean) => {
    playChessSound(isMate ? 'checkmate' : move.captured ? 'capture' : 'move');
    trailCount.current += 1;
    const trail = createMoveTrail(trailCount.current, move, viewer);
    setTrails((shown) => [...shown, trail]);
  };

  /** Shows the viewer's move before the server confirms it. `heldAt`: where a dragged piece was dropped. */
  const predictMove = (move: ChessMove, color: ChessColor, heldAt?: HeldPlace) => {
    const { board, castlingRights, lastMove } = playChessMove(state, move);
    const mayEndMatch =
      listChessMoves({ board, castlingRights, lastMove }, oppositeChessColor(color)).length === 0;
    // The checkmate animation moves the piece itself, unless the viewer has already dropped it on its target.
    if (!lastMove || (mayEndMatch && !heldAt)) return;
    const [piece, ...others] = getMovingPieces(board, lastMove, viewer);
    if (!piece) return;
    const moving = [{ ...piece, heldAt }, ...others];
    setForeseen({ playedOn: state, board, moving, isSilent: mayEndMatch });
    setSlides(moving);
    if (!mayEndMatch) announce(lastMove, false);
  };

  const takeState = useEffectEvent(() => {
    const { board, endedBy, lastMove } = state;
    const key = getMoveKey(lastMove);
    const isNew = key !== seenMove.current;
    seenMove.current = key;
    const isConfirmed = isNew && foreseen?.moving[0]?.key === key;
    const returning = foreseen && !isConfirmed ? getReturningPieces(board, foreseen.moving, viewer) : [];
    if (foreseen) setForeseen(null);
    if (!isNew || !lastMove) {
      if (returning.length > 0) setSlides(returning);
      return;
    }
    const isMate = endedBy === 'checkmate';
    if (!isConfirmed || foreseen?.isSilent) announce(lastMove, isMate);
    const [first, ...others] = getMovingPieces(board, lastMove, viewer);
    const matedKing = isMate && findKing(board, oppositeChessColor(lastMove.piece.color));
    const scene =
      matedKing && first && boardElement.current && frameElement.current
        ? getCheckmateCinematic({
            move: first,
            king: toDisplaySquare(matedKing, viewer),
            board: boardElement.current,
            frame: frameElement.current,
            startsAtDestination: isConfirmed,
          })
        : null;
    setCinematic(scene);
    if (scene) setSlides(others);
    else if (first && !isConfirmed) setSlides([...returning, first, ...others]);
  });

  // Before the screen is painted: the piece must not flash up on its new square.
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for every new state
  useLayoutEffect(() => takeState(), [state]);

  useEffect(() => {
    if (!cinematic) return;
    const timer = setTimeout(() => setCinematic(null), checkmateCinematicMs);
    return () => clearTimeout(timer);
  }, [cinematic]);

  return {
    /** The board to draw, including the viewer's unconfirmed move. */
    board: awaited?.board ?? state.board,
    isAwaitingAnswer: awaited !== null,
    slides,
    trails,
    cinematic,
    predictMove,
    slide: (piece: ChessSlidingPiece) => setSlides([piece]),
    /** Removes these slides, unless newer ones have started. */
    endSlides: (ended: readonly ChessSlidingPiece[]) =>
      setSlides((current) => (current === ended ? [] : current)),
    endTrail: (id: number) => setTrails((shown) => shown.filter((trail) => trail.id !== id)),
  };
}
