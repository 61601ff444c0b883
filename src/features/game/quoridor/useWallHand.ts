import { type PointerEvent, type RefObject, useRef, useState } from 'react';
import { type QuoridorWall, quoridorBoardSize } from '#rules/quoridor/paths.ts';
import { wallKey } from '#rules/quoridor/quoridor.ts';
import { wallAtBoardPoint, wallRect } from './geometry.ts';

/** Distance of the wall above the finger, which would hide it, in CSS pixels. */
const quoridorDragLiftPx = 56;
/** A tap on a wall button places nothing, although the wall above the finger may already be over the board. */
const dragThresholdPx = 10;

interface PagePoint {
  x: number;
  y: number;
}

export interface HeldWall {
  orientation: QuoridorWall['orientation'];
  /** Position of the wall at the start of the drag; afterwards it is moved without React. */
  start: PagePoint;
  /** Position of its button, to which it returns when it cannot be placed. */
  home: PagePoint;
  isReturning: boolean;
}

interface WallGesture {
  pointerId: number;
  orientation: QuoridorWall['orientation'];
  from: PagePoint;
  isDrag: boolean;
}

interface WallHandOptions {
  grid: RefObject<HTMLElement | null>;
  canPickUp: boolean;
  onPickUp: () => void;
  /**
   * Called when the wall is dropped over the board; `wall` is in display coordinates. Returning false sends it back.
   */
  onDrop: (wall: QuoridorWall) => boolean;
}

/** Dragging walls from their buttons onto the board. */
export function useWallHand({ grid, canPickUp, onPickUp, onDrop }: WallHandOptions) {
  const [held, setHeld] = useState<HeldWall | null>(null);
  const [preview, setPreview] = useState<QuoridorWall | null>(null);
  const heldElement = useRef<HTMLDivElement>(null);
  const gesture = useRef<WallGesture | null>(null);
  const home = useRef<PagePoint>({ x: 0, y: 0 });

  const findWall = ({ clientX, clientY }: PointerEvent, press: WallGesture): QuoridorWall | null => {
    const board = grid.current?.getBoundingClientRect();
    if (!board?.width || !press.isDrag) return null;
    const x = (quoridorBoardSize * (clientX - board.left)) / board.width;
    const y = (quoridorBoardSize * (clientY - quoridorDragLiftPx - board.top)) / board.height;
    const isInside = Math.min(x, y) >= 0 && Math.max(x, y) <= quoridorBoardSize;
    return isInside ? wallAtBoardPoint(x, y, press.orientation) : null;
  };

  const pickUp = (event: PointerEvent<HTMLElement>, orientation: QuoridorWall['orientation']) => {
    if (!canPickUp || gesture.current || event.button !== 0) return;
    event.preventDefault();
    event.currentTarget.setPointerCapture(event.pointerId);
    const from = { x: event.clientX, y: event.clientY };
    const button = event.currentTarget.getBoundingClientRect();
    home.current = { x: button.left + button.width / 2, y: button.top + button.height / 2 };
    gesture.current = { pointerId: event.pointerId, orientation, from, isDrag: false };
    const start = { x: from.x, y: from.y - quoridorDragLiftPx };
    setHeld({ orientation, start, home: home.current, isReturning: false });
    onPickUp();
  };

  const drag = (event: PointerEvent) => {
    const press = gesture.current;
    if (press?.pointerId !== event.pointerId) return;
    const { clientX, clientY } = event;
    press.isDrag ||= Math.hypot(clientX - press.from.x, clientY - press.from.y) >= dragThresholdPx;
    heldElement.current?.style.setProperty(
      'translate',
      toTranslate({ x: clientX, y: clientY - quoridorDragLiftPx }),
    );
    const wall = findWall(event, press);
    setPreview((shown) => (shown && wall && wallKey(shown) === wallKey(wall) ? shown : wall));
  };

  const endGesture = (event: PointerEvent, wall: QuoridorWall | null) => {
    if (gesture.current?.pointerId !== event.pointerId) return;
    gesture.current = null;
    setPreview(null);
    const isPlaced = wall !== null && onDrop(wall);
    setHeld((current) => (isPlaced ? null : current && { ...current, isReturning: true }));
  };

  return {
    held,
    heldElement,
    /** Where the dragged wall would be placed, in display coordinates. */
    preview,
    isDragging: held !== null && !held.isReturning,
    /** Event handlers for the button of a wall. */
    buttonHandlers: (orientation: QuoridorWall['orientation']) => ({
      onPointerDown: (event: PointerEvent<HTMLElement>) => pickUp(event, orientation),
      onPointerMove: drag,
      onPointerUp: (event: PointerEvent) =>
        endGesture(event, gesture.current && findWall(event, gesture.current)),
      // The system has cancelled the pointer, so the wall is not dropped.
      onPointerCancel: (event: PointerEvent) => endGesture(event, null),
      onLostPointerCapture: (event: PointerEvent) => endGesture(event, null),
    }),
    /** Animates a refused wall from the board back to its button. */
    takeBack(wall: QuoridorWall) {
      const board = grid.current?.getBoundingClientRect();
      if (!board || gesture.current) return;
      const { left, top, width, height } = wallRect(wall);
      const start = {
        x: board.left + ((left + width / 2) * board.width) / 100,
        y: board.top + ((top + height / 2) * board.height) / 100,
      };
      setHeld({ orientation: wall.orientation, start, home: home.current, isReturning: true });
    },
    putAway: () => setHeld((current) => (current?.isReturning ? null : current)),
  };
}

export const toTranslate = ({ x, y }: PagePoint) => `${x}px ${y}px`;
