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

/** Moves are read by the styles, in squares: the square under the pointer and the pointer itself. */
const placeStyle = ({ x, y }: BoardPoint) => ({
  '--chess-drag-x': String(x),
  '--chess-drag-y': String(y),
  '--chess-drag-col': String(Math.min(7, Math.max(0, Math.floor(x)))),
  '--chess-drag-row': String(Math.min(7, Math.max(0, Math.floor(y)))),
});

/** The piece in the viewer's hand. It follows the pointer without React, which would be a frame late. */
export function DragGhost({ drag, atlasUrl, grassSkin, ref }: DragGhostProps) {
  const layer = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({
    move(at) {
      for (const [name, value] of Object.entries(placeStyle(at)))
        layer.current?.style.setProperty(name, value);
    },
  }));
  const { rise, scale } = drag.isTouch ? heldLook.touch : heldLook.mouse;
  const style: CSSProperties & Record<`--chess-${string}`, string> = {
    ...placeStyle(drag.at),
    '--chess-held-rise': String(rise),
    '--chess-held-scale': String(scale),
  };
  return (
    <div ref={layer} className="chess-layer chess-drag" style={style}>
      <div className="chess-square-box chess-drag-target" />
      <div className="chess-square-box chess-drag-ghost">
        <div className="chess-drag-held">
          <ChessPieceSprite atlasUrl={atlasUrl} piece={drag.piece} grassSkin={grassSkin} moving />
        </div>
      </div>
    </div>
  );
}
