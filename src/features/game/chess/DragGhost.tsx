import { type CSSProperties, type Ref, useImperativeHandle, useRef } from 'react';
import { ChessPieceSprite } from './PieceSprite.tsx';
import { type BoardPoint, type ChessDrag, heldLook } from './useChessHand.ts';

export interface DragGhostHandle {
  move: (at: BoardPoint) => void;
}

interface DragGhostProps {
  drag: ChessDrag;
  atlasUrl: string | null;
  grassSkin: boolean;
  ref: Ref<DragGhostHandle>;
}

/** Ghost and mark have the size of a square and are positioned in the first one. */
const moveTo = (x: number, y: number) => `translate(${100 * x}%, ${100 * y}%)`;

const pieceTransform = ({ x, y }: BoardPoint) => moveTo(x - 0.5, y - 0.5);

const clampToBoard = (place: number) => Math.min(7, Math.max(0, Math.floor(place)));

/** Position of the mark on the square under the pointer. */
const targetTransform = ({ x, y }: BoardPoint) => moveTo(clampToBoard(x), clampToBoard(y));

/** The dragged piece. It follows the pointer without React, which would be a frame late. */
export function DragGhost({ drag, atlasUrl, grassSkin, ref }: DragGhostProps) {
  const held = useRef<HTMLDivElement>(null);
  const target = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({
    move(at) {
      if (held.current) held.current.style.transform = pieceTransform(at);
      if (target.current) target.current.style.transform = targetTransform(at);
    },
  }));
  const { rise, scale } = drag.isTouch ? heldLook.touch : heldLook.mouse;
  const style: CSSProperties & Record<`--chess-${string}`, string> = {
    '--chess-held-rise': String(rise),
    '--chess-held-scale': String(scale),
  };
  return (
    <div className="chess-layer chess-drag" style={style}>
      <div
        ref={target}
        className="chess-square-box chess-drag-target"
        style={{ transform: targetTransform(drag.at) }}
      />
      <div
        ref={held}
        className="chess-square-box chess-drag-ghost"
        style={{ transform: pieceTransform(drag.at) }}
      >
        <div className="chess-drag-held">
          <ChessPieceSprite atlasUrl={atlasUrl} piece={drag.piece} grassSkin={grassSkin} moving />
        </div>
      </div>
    </div>
  );
}
