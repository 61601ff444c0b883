/*
 * Throws 36 coloured pieces outwards from one point, with styles computed once when the module
 * loads.
 */
import type { CSSProperties } from 'react';
import { ludoColors } from './geometry.ts';

type PieceStyle = CSSProperties & Record<'--x' | '--y' | '--turn', number>;

/** Consecutive pieces are a golden angle apart, so that they form no visible rows. */
const pieces = Array.from({ length: 36 }, (_, index): PieceStyle => {
  const angle = index * 2.4;
  // Spreads the pieces over distances from 120 to 339 without randomness; piece 4 gets 120 + 292 %
  // 220 = 192.
  const reach = 120 + ((index * 73) % 220);
  return {
    '--x': Math.round(reach * Math.cos(angle)),
    '--y': Math.round(reach * Math.sin(angle)) - 60,
    '--turn': (index * 67) % 360,
    background: ludoColors[index % ludoColors.length]?.ring,
    animationDelay: `${(index % 6) * 40}ms`,
  };
});

export const Confetti = () => (
  <div className="ludo-confetti" aria-hidden>
    {pieces.map((style) => (
      <span key={`${style['--x']}:${style['--y']}`} style={style} />
    ))}
  </div>
);
