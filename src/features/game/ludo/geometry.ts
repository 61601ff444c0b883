import { isAtLudoBase, isInLudoHome, ludoHomeStartProgress, ludoTrackSquare } from '#rules/ludo/ludo.ts';

/**
 * Position on the board in units from its centre: x to the right, y down. Corners are numbered on the screen: 0 top
 * left, 1 top right, 2 bottom right, 3 bottom left. The viewer determines which colour is in which corner.
 */
export interface LudoPoint {
  x: number;
  y: number;
}

export const ludoBoardHalfSize = 344;
export const ludoSquareRadius = 20;
export const ludoYardOffset = 209;
export const ludoYardRadius = 132;
export const ludoYardSlotRadius = 82;
export const ludoHomeColumnStart = 214;
export const ludoHomeColumnStep = 43;

const ludoCorners = [0, 1, 2, 3] as const;

interface LudoColor {
  label: string;
  ring: string;
  /** Fill of the colour's yard. */
  token: string;
  /** Tint of the home squares, multiplied with the white ones of the board's picture. */
  homeTint: string;
}

const red: LudoColor = { label: 'قرمز', ring: '#E23B3B', token: '#FB6B6B', homeTint: '#FF8A86' };
export const ludoColors: readonly LudoColor[] = [
  red,
  { label: 'آبی', ring: '#3B82F6', token: '#63A4FB', homeTint: '#86B9FF' },
  { label: 'زرد', ring: '#F0AE12', token: '#FBC153', homeTint: '#FFD25C' },
  { label: 'سبز', ring: '#3ECD54', token: '#6BE07C', homeTint: '#84E392' },
];
export const getLudoColor = (colorIndex: number) => ludoColors[colorIndex] ?? red;

/** Rotates clockwise on the screen. */
function turnPoint({ x, y }: LudoPoint, quarterTurns: number): LudoPoint {
  const turned = ((quarterTurns % 4) + 4) % 4;
  return turned === 0 ? { x, y } : turnPoint({ x: -y, y: x }, turned - 1);
}

/** The quarter of the track from the end of the upper arm to that of the right arm. */
const ludoTrackQuarter: readonly LudoPoint[] = [
  { x: 0, y: -257 },
  { x: 48, y: -257 },
  { x: 48, y: -214 },
  { x: 54, y: -171 },
  { x: 70, y: -130 },
  { x: 95, y: -95 },
  { x: 130, y: -70 },
  { x: 171, y: -54 },
  { x: 214, y: -48 },
  { x: 257, y: -48 },
];
export const ludoTrackPoints = ludoCorners.flatMap((turns) =>
  ludoTrackQuarter.map((point) => turnPoint(point, turns)),
);

/** Rotation that puts the viewer's colour at the bottom left. `colorIndex` is null for a spectator. */
export const getLudoBoardQuarterTurns = (colorIndex: number | null) =>
  colorIndex === null ? 0 : (3 - colorIndex + 4) % 4;

/** The screen corner of a colour. */
export const rotateLudoCorner = (colorIndex: number, quarterTurns: number) => (colorIndex + quarterTurns) % 4;

export const getLudoYardCenter = (corner: number) =>
  turnPoint({ x: -ludoYardOffset, y: -ludoYardOffset }, corner);

/** Further out than the yard's centre, to leave space for the tokens. */
export const getLudoAvatarAnchor = (corner: number) => turnPoint({ x: -223, y: -223 }, corner);

const ludoYardSlotAngles = [-48, -16, 16, 48];

/** The four slots are on an arc that faces the centre of the board. */
export function getLudoYardSlot(corner: number, tokenIndex: number): LudoPoint {
  const { x, y } = getLudoYardCenter(corner);
  const angle = Math.atan2(-y, -x) + ((ludoYardSlotAngles[tokenIndex % 4] ?? 0) * Math.PI) / 180;
  return { x: x + ludoYardSlotRadius * Math.cos(angle), y: y + ludoYardSlotRadius * Math.sin(angle) };
}

/** `index` counts from the track towards the centre. */
export const getLudoHomeColumnPoint = (corner: number, index: number) =>
  turnPoint({ x: ludoHomeColumnStep * index - ludoHomeColumnStart, y: 0 }, corner);

export function getLudoTokenPosition(corner: number, tokenIndex: number, progress: number): LudoPoint {
  if (isAtLudoBase(progress)) return getLudoYardSlot(corner, tokenIndex);
  if (isInLudoHome(progress)) return getLudoHomeColumnPoint(corner, progress - ludoHomeStartProgress);
  // The track is rotated with the board, so the corner replaces the colour.
  return ludoTrackPoints[ludoTrackSquare(corner, progress) ?? 0] ?? { x: 0, y: 0 };
}

/** Points of a token's path without its start. */
export function getLudoStepPath(corner: number, tokenIndex: number, from: number, to: number): LudoPoint[] {
  const first = isAtLudoBase(from) ? to : Math.min(from + 1, to);
  return Array.from({ length: to - first + 1 }, (_, step) =>
    getLudoTokenPosition(corner, tokenIndex, first + step),
  );
}

/** SVG path data of the remaining time: an arc clockwise from the top. */
export function timerArcPath({ x, y }: LudoPoint, radius: number, fraction: number): string {
  if (fraction <= 0.001) return '';
  const start = `M ${x} ${y - radius} A ${radius} ${radius} 0`;
  // SVG omits an arc whose ends are equal.
  if (fraction >= 0.999) return `${start} 1 1 ${x - 0.01} ${y - radius}`;
  const angle = (fraction - 0.25) * 2 * Math.PI;
  const end = `${x + radius * Math.cos(angle)} ${y + radius * Math.sin(angle)}`;
  return `${start} ${fraction > 0.5 ? 1 : 0} 1 ${end}`;
}
