import type { CSSProperties, Ref } from 'react';
import { createPortal } from 'react-dom';
import { layerIndex } from '#ui/layers.ts';
import { type HeldWall, toTranslate } from './useWallHand.ts';
import { QuoridorWallIcon } from './WallView.tsx';

interface HeldWallViewProps {
  held: HeldWall;
  /** The wall cannot be placed at its current position. */
  isRefused: boolean;
  /** Called when the wall has returned to its button. */
  onReturned: () => void;
  ref: Ref<HTMLDivElement>;
}

/** The dragged wall, above the whole page. */
export function HeldWallView({ held, isRefused, onReturned, ref }: HeldWallViewProps) {
  const { orientation, start, home, isReturning } = held;
  const style: CSSProperties & Record<'--quoridor-home', string> = {
    zIndex: layerIndex('held'),
    translate: toTranslate(start),
    '--quoridor-home': toTranslate(home),
  };
  return createPortal(
    <div
      ref={ref}
      className="quoridor-held-wall"
      style={style}
      data-returning={isReturning || undefined}
      data-refused={isRefused || undefined}
      onAnimationEnd={isReturning ? onReturned : undefined}
      aria-hidden
    >
      <QuoridorWallIcon orientation={orientation} />
    </div>,
    document.body,
  );
}
