/*
 * Draws a grid layer of glowing squares from two sources: steady glows for the selected piece's
 * targets and fading ones for the trails of moves. A trail's squares start to fade one after
 * another through CSS delays, with no timer here. When the last one has faded, the trail's id is
 * reported, so the owner can drop that trail.
 */
import type { CSSProperties } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import type { ChessHighlight, ChessHighlights, ChessMoveTrail } from './highlights.ts';

/**
 * With the delay below, a trail of three squares starts fading at 0, 300 and 600 ms and is gone
 * after 1600 ms.
 */
const chessGlowFadeMs = 1000;
/** Delay between two squares of a trail. */
const chessGlowStaggerMs = 300;

interface GlowProps extends ChessHighlight {
  /** Milliseconds before it fades; without it the glow stays. */
  fadeAfter?: number;
  onFaded?: () => void;
  /**
   * Hidden by `visibility`, which keeps the animation running: the end of a trail is still
   * reported while a target covers its last square.
   */
  isHidden?: boolean;
}

function Glow({ square, kind, fadeAfter, onFaded, isHidden = false }: GlowProps) {
  // Grid lines count from 1, so row 0, column 0 becomes "1 / 1".
  const style: CSSProperties = {
    gridArea: `${square.row + 1} / ${square.col + 1}`,
    visibility: isHidden ? 'hidden' : undefined,
    animationDelay: fadeAfter === undefined ? undefined : `${fadeAfter}ms`,
    animationDuration: fadeAfter === undefined ? undefined : `${chessGlowFadeMs}ms`,
  };
  return (
    <span
      className={joinClasses('chess-move-glow', fadeAfter !== undefined && 'chess-move-glow-fading')}
      data-highlight={kind}
      style={style}
      onAnimationEnd={onFaded}
    />
  );
}

interface GlowLayerProps {
  targets: ChessHighlights;
  trails: readonly ChessMoveTrail[];
  onTrailEnd: (id: number) => void;
}

/** Glow on the selected piece's targets, and on the squares of recent moves. */
export function GlowLayer({ targets, trails, onTrailEnd }: GlowLayerProps) {
  if (targets.size === 0 && trails.length === 0) return null;
  return (
    <div className="chess-layer chess-grid" aria-hidden>
      {trails.flatMap(({ id, squares }) =>
        squares.map(([key, highlight], index) => (
          <Glow
            key={`${id} ${key}`}
            {...highlight}
            fadeAfter={index * chessGlowStaggerMs}
            isHidden={targets.has(key)}
            onFaded={index === squares.length - 1 ? () => onTrailEnd(id) : undefined}
          />
        )),
      )}
      {[...targets].map(([key, highlight]) => (
        <Glow key={key} {...highlight} />
      ))}
    </div>
  );
}
