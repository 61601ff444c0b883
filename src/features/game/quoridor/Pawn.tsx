/*
 * Draws one pawn as two nested elements: the outer one is placed by a percentage transform, the
 * inner disc carries a separate hop, so neither motion overwrites the other. After a change of
 * cell a layout effect compares it with the remembered cell and decides whether to hop.
 */
import { useLayoutEffect, useRef } from 'react';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { BoardCell } from '#rules/boardCell.ts';
import type { QuoridorSide } from '#rules/quoridor/paths.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetCanvasImage } from '#ui/pictures/AssetCanvasImage.tsx';

const quoridorPawnImage: Record<QuoridorSide, string> = {
  bottom: gameMediaUrl('src/features/game/quoridor/download/images/disk-blue.png'),
  top: gameMediaUrl('src/features/game/quoridor/download/images/disk-red.png'),
};

interface PawnProps {
  side: QuoridorSide;
  /** In display coordinates. */
  cell: BoardCell;
  /** Drawn above the other pawn while it moves. */
  isMover: boolean;
  isWinner: boolean;
}

/** Animated by a CSS transition, so that a refused move returns smoothly too. */
export function Pawn({ side, cell: { row, col }, isMover, isWinner }: PawnProps) {
  const disc = useRef<HTMLDivElement>(null);
  // The cell of the previous effect run; a ref, because updating it must not render again.
  const stood = useRef({ row, col });

  useLayoutEffect(() => {
    const distance = Math.abs(row - stood.current.row) + Math.abs(col - stood.current.col);
    stood.current = { row, col };
    // A plain step has distance 1 and stays flat. A jump from row 6 to row 4 gives 2, and so does
    // a diagonal one (1 + 1). The first run gives 0.
    if (distance < 2) return;
    const hop = { scale: ['1', '1.35', '1'], translate: ['0', '0 -18%', '0'] };
    disc.current?.animate(hop, { duration: 280, easing: 'ease-in-out' });
  }, [row, col]);

  return (
    <div
      className={joinClasses(
        'quoridor-pawn',
        isMover && 'is-mover',
        isWinner && 'quoridor-winner-pawn-pulse',
      )}
      style={{ transform: `translate(${col * 100}%, ${row * 100}%)` }}
      data-side={side}
    >
      <div ref={disc} className="quoridor-pawn-disc">
        <AssetCanvasImage assetKey={quoridorPawnImage[side]} className="size-full" />
      </div>
    </div>
  );
}
