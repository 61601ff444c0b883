import { type MouseEvent, type PointerEvent, type RefObject, type TouchEvent, useRef, useState } from 'react';
import { type BoardCell, isSameCell } from '#rules/boardCell.ts';
import { type ChessState, getLegalChessMoves, isPromotionMove } from '#rules/chess/chess.ts';
import type { ChessMove } from '#rules/chess/match.ts';
import { type ChessColor, type ChessPiece, getChessPiece } from '#rules/chess/pieces.ts';
import type { HeldPlace } from './slides.ts';
import { fromDisplaySquare } from './squares.ts';

/** Pointer movement that turns a press into a drag, in CSS pixels. */
const chessDragThresholdPx = 5;

export interface ChessDrag {
  from: BoardCell;
  piece: ChessPiece;
  isTouch: boolean;
  /** Pointer position at the start of the drag; afterwards the ghost is moved without React. */
  at: BoardPoint;
}

/** Distance from the board's top left corner, in squares. */
export interface BoardPoint {
  x: number;
  y: number;
}

interface ChessPointerGesture {
  pointerId: number;
  from: BoardCell;
  /** The viewer's own piece on the pressed square, if any. */
  piece: ChessPiece | null;
  /** Measured once per press: reading it at every move would force a layout each time. */
  board: DOMRect;
  startX: number;
  startY: number;
  isDrag: boolean;
  turn: string;
}

interface ChessHand {
  turn: string;
  selected: BoardCell | null;
  /** A pawn move that waits for the choice of the promoted piece. */
  promotion: ChessMove | null;
  drag: ChessDrag | null;
}

const emptyHand = (turn: string): ChessHand => ({ turn, selected: null, promotion: null, drag: null });

/** A finger hides what is below it, so the piece is drawn larger and above it. */
export const heldLook = { touch: { scale: 1.7, rise: 0.9 }, mouse: { scale: 1.15, rise: 0 } };

function getHeldPlace({ x, y }: BoardPoint, isTouch: boolean): HeldPlace {
  const { rise, scale } = isTouch ? heldLook.touch : heldLook.mouse;
  return { square: { row: y - 0.5 - rise, col: x - 0.5 }, scale };
}

const locate = ({ clientX, clientY }: PointerEvent, { left, top, width, height }: DOMRect): BoardPoint => ({
  x: (8 * (clientX - left)) / width,
  y: (8 * (clientY - top)) / height,
});

interface ChessHandOptions {
  state: ChessState;
  /** Null for a spectator. */
  color: ChessColor | null;
  viewer: ChessColor;
  isMyTurn: boolean;
  boardElement: RefObject<HTMLElement | null>;
  /** Moves the ghost of a drag to the pointer. */
  moveGhost: (at: BoardPoint) => void;
  onMove: (move: ChessMove, heldAt?: HeldPlace) => void;
  /** Called when a piece is dropped on an illegal square. */
  onReturn: (drag: ChessDrag, heldAt: HeldPlace) => void;
}

/** Input for the viewer's pieces: selection, drag and drop, and the choice of a promotion. */
export function useChessHand({
  state,
  color,
  viewer,
  isMyTurn,
  boardElement,
  moveGhost,
  onMove,
  onReturn,
}: ChessHandOptions) {
  const turn = `${state.turnStartedAt} ${isMyTurn} ${viewer}`;
  const [hand, setHand] = useState(() => emptyHand(turn));
  const gesture = useRef<ChessPointerGesture | null>(null);
  /** True when pointer events have handled the press, so that the following click is ignored. */
  const isPressHandled = useRef(false);
  // Selection and drag are reset when the turn changes.
  if (hand.turn !== turn) setHand(emptyHand(turn));

  const isLegal = (from: BoardCell, to: BoardCell) =>
    color !== null && getLegalChessMoves(state, color, from).some((target) => isSameCell(target, to));

  const play = (move: ChessMove, heldAt?: HeldPlace) => {
    setHand(emptyHand(turn));
    onMove(move, heldAt);
  };

  const attempt = (from: BoardCell, to: BoardCell, heldAt?: HeldPlace) => {
    const piece = getChessPiece(state.board, from);
    if (!piece || !isPromotionMove(piece, to)) return play({ from, to }, heldAt);
    setHand({ turn, selected: from, promotion: { from, to }, drag: null });
  };

  const tap = (cell: BoardCell) => {
    const { selected } = hand;
    if (!isMyTurn || hand.promotion) return;
    const isMine = getChessPiece(state.board, cell)?.color === color;
    if (selected && isSameCell(selected, cell)) setHand(emptyHand(turn));
    else if (isMine) setHand({ ...emptyHand(turn), selected: cell });
    else if (selected && isLegal(selected, cell)) attempt(selected, cell);
  };

  const handlePointerDown = (event: PointerEvent) => {
    // The hand holds one piece at a time.
    if (gesture.current?.turn === turn) return;
    isPressHandled.current = false;
    const from = readSquare(event, viewer);
    if (event.button !== 0 || !from || !isMyTurn || hand.promotion) return;
    const pressed = getChessPiece(state.board, from);
    const piece = pressed?.color === color ? pressed : null;
    const isTouch = event.pointerType === 'touch';
    if (!piece && !isTouch) return;
    // Touch pointers are captured implicitly.
    if (!isTouch && event.target instanceof Element) event.target.setPointerCapture(event.pointerId);
    const board = boardElement.current?.getBoundingClientRect();
    if (!board?.width) return;
    const { clientX: startX, clientY: startY, pointerId } = event;
    gesture.current = { pointerId, from, piece, board, startX, startY, isDrag: false, turn };
  };

  const hasTravelled = ({ startX, startY }: ChessPointerGesture, { clientX, clientY }: PointerEvent) =>
    Math.hypot(clientX - startX, clientY - startY) >= chessDragThresholdPx;

  const handlePointerMove = (event: PointerEvent) => {
    const press = gesture.current;
    if (press?.pointerId !== event.pointerId || !press.piece || press.turn !== turn) return;
    if (!press.isDrag && !hasTravelled(press, event)) return;
    const at = locate(event, press.board);
    if (press.isDrag) return moveGhost(at);
    press.isDrag = true;
    const { from, piece } = press;
    const drag = { from, piece, isTouch: event.pointerType === 'touch', at };
    setHand({ ...emptyHand(turn), selected: from, drag });
  };

  /** Called without a move when the system cancels the pointer. */
  const endGesture = (event: PointerEvent) => {
    if (gesture.current?.pointerId !== event.pointerId) return;
    gesture.current = null;
    setHand((held) => ({ ...held, drag: null }));
  };

  const handlePointerUp = (event: PointerEvent) => {
    const press = gesture.current;
    if (press?.pointerId !== event.pointerId) return;
    const { drag } = hand;
    const isTouch = event.pointerType === 'touch';
    const isMoved = press.isDrag || hasTravelled(press, event);
    endGesture(event);
    // A mouse press without movement is handled by the click event.
    if (!isMoved && !isTouch) return;
    isPressHandled.current = true;
    if (!isMyTurn || press.turn !== turn) return;
    const at = locate(event, press.board);
    const isInside = at.x >= 0 && at.x < 8 && at.y >= 0 && at.y < 8;
    const to = isInside && fromDisplaySquare({ row: Math.floor(at.y), col: Math.floor(at.x) }, viewer);
    if (!isMoved) {
      if (to && isSameCell(to, press.from)) tap(to);
      return;
    }
    if (!press.piece) return;
    const heldAt = getHeldPlace(at, isTouch);
    if (to && isLegal(press.from, to)) attempt(press.from, to, heldAt);
    else if (drag) onReturn(drag, heldAt);
  };

  return {
    selected: hand.selected,
    promotion: hand.promotion,
    drag: hand.drag,
    choosePromotion: (promotion: ChessMove['promotion']) => {
      if (hand.promotion && isMyTurn) play({ ...hand.promotion, promotion });
    },
    cancelPromotion: () => setHand((held) => ({ ...held, promotion: null })),
    /** Event handlers for the board element. */
    handlers: {
      onPointerDown: handlePointerDown,
      onPointerMove: handlePointerMove,
      onPointerUp: handlePointerUp,
      onPointerCancel: endGesture,
      onLostPointerCapture: endGesture,
      // Otherwise the click that follows the tap would hit the dialog that it has just opened, and close it.
      onTouchEnd: (event: TouchEvent) => {
        if (isPressHandled.current && event.cancelable) event.preventDefault();
      },
      onClick: (event: MouseEvent) => {
        const cell = readSquare(event, viewer);
        // Clicks by keyboard have `detail` 0 and no pointer events before them.
        if (cell && (event.detail === 0 || !isPressHandled.current)) tap(cell);
      },
    },
  };
}

/** Board coordinates of the pressed button; the buttons are numbered in display coordinates. */
function readSquare({ target }: { target: EventTarget }, viewer: ChessColor): BoardCell | null {
  if (!(target instanceof HTMLButtonElement)) return null;
  const place = Number(target.value);
  return fromDisplaySquare({ row: Math.floor(place / 8), col: place % 8 }, viewer);
}
