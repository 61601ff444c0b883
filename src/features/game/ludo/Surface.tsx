/*
 * Draws the fixed part of the board: a picture with the players' colours laid over it as SVG. Each
 * colour is rotated to its corner by the same quarter turns, and colours without a player are
 * faded. The result depends only on the rotation and the colours in play, so it can be skipped
 * when tokens move.
 */
import { memo } from 'react';
import { useAssetArtworkUrl } from '#board-kit/useAssetArtworkUrl.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { ludoEntrySquare, ludoHomeSquares, ludoTokensPerPlayer } from '#rules/ludo/ludo.ts';
import {
  getLudoColor,
  getLudoHomeColumnPoint,
  getLudoYardCenter,
  getLudoYardSlot,
  type LudoPoint,
  ludoBoardHalfSize,
  ludoColors,
  ludoSquareRadius,
  ludoTrackPoints,
  ludoYardRadius,
  rotateLudoCorner,
} from './geometry.ts';

const ludoBoardImageUrl = gameMediaUrl('src/features/game/ludo/download/images/wood-board-background.webp');
/**
 * Puts the origin at the middle of the board, the point around which the coordinates from the
 * geometry extend to both sides.
 */
const viewBox = [-ludoBoardHalfSize, -ludoBoardHalfSize, 2 * ludoBoardHalfSize, 2 * ludoBoardHalfSize].join(
  ' ',
);
/**
 * The ring's line is 16 wide and centred on the yard's radius, so the floor ends exactly at its
 * inner edge.
 */
const floorRadius = ludoYardRadius - 8;
/**
 * Slightly larger than a square, so that no pale rim is left around the tint.
 */
const tintRadius = ludoSquareRadius + 1.5;

/**
 * Two half circles, because an arc that ends where it starts draws nothing. The path begins at the
 * leftmost point, goes 2 * radius to the right and comes back. As a path, it can be joined with
 * others into one shape.
 */
const circle = ({ x, y }: LudoPoint, radius: number) =>
  `M ${x - radius} ${y} a ${radius} ${radius} 0 1 1 ${2 * radius} 0 a ${radius} ${radius} 0 1 1 ${-2 * radius} 0 Z`;

const places = (count: number) => Array.from({ length: count }, (_, index) => index);

/** The colour's yard, home column and first square, multiplied with the white parts of the picture. */
function ColoredCorner({
  colorIndex,
  corner,
  isTaken,
}: {
  colorIndex: number;
  corner: number;
  isTaken: boolean;
}) {
  const { homeTint, ring, token } = getLudoColor(colorIndex);
  const yard = getLudoYardCenter(corner);
  // These circles go into the same path as the floor. Under the even-odd rule they become holes in
  // it, so the token colour leaves the waiting places free.
  const slots = places(ludoTokensPerPlayer).map((index) =>
    circle(getLudoYardSlot(corner, index), tintRadius),
  );
  const entry = ludoTrackPoints[ludoEntrySquare(corner)];
  return (
    <g opacity={isTaken ? 1 : 0.35}>
      <path d={[circle(yard, floorRadius), ...slots].join(' ')} fill={token} fillRule="evenodd" />
      <circle cx={yard.x} cy={yard.y} r={ludoYardRadius} fill="none" stroke={ring} strokeWidth={16} />
      {places(ludoHomeSquares).map((index) => {
        const { x, y } = getLudoHomeColumnPoint(corner, index);
        return <circle key={index} cx={x} cy={y} r={tintRadius} fill={homeTint} />;
      })}
      {isTaken && entry && (
        <>
          <circle cx={entry.x} cy={entry.y} r={tintRadius} fill={homeTint} />
          <circle
            cx={entry.x}
            cy={entry.y}
            r={16}
            fill="none"
            stroke={ring}
            strokeWidth={4}
            strokeDasharray="6 5"
            // Nine dashes, so that no gap differs from the others.
            pathLength={99}
          />
        </>
      )}
    </g>
  );
}

interface LudoSurfaceProps {
  quarterTurns: number;
  /** Colour indexes in play as a string, so that `memo` skips rendering for a new state. */
  takenColors: string;
}

/**
 * `takenColors` is searched as text: '0,2' contains '2' but not '1'. This relies on colour indexes
 * of a single digit, as '1' would also be found in '10'.
 */
export const LudoSurface = memo(function LudoSurface({ quarterTurns, takenColors }: LudoSurfaceProps) {
  const picture = useAssetArtworkUrl(ludoBoardImageUrl);
  return (
    <div className="ludo-surface">
      {picture && <img src={picture} alt="" className="ludo-picture" draggable={false} />}
      <svg viewBox={viewBox} className="ludo-colors" aria-hidden>
        {ludoColors.map(({ label }, colorIndex) => (
          <ColoredCorner
            key={label}
            colorIndex={colorIndex}
            corner={rotateLudoCorner(colorIndex, quarterTurns)}
            isTaken={takenColors.includes(String(colorIndex))}
          />
        ))}
      </svg>
    </div>
  );
});
