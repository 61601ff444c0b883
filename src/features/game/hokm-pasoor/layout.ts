import type { HokmPlayer } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Lengths for one canvas size, in canvas pixels. */
export interface HokmSceneLayout {
  w: number;
  h: number;
  /** Canvas pixels per CSS pixel. */
  unit: number;
  myCardW: number;
  myCardH: number;
  oppCardW: number;
  oppCardH: number;
  tableCx: number;
  tableCy: number;
}

/** Position of a card; the angle is in degrees. */
export interface CardPose {
  x: number;
  y: number;
  angle: number;
}

/** Seat relative to the viewer in turn order: 0 is the viewer, 2 is opposite. */
export type RelativeSeat = 0 | 1 | 2 | 3;
export type SeatSide = 'bottom' | 'right' | 'top' | 'left';

const seatSides: Record<RelativeSeat, SeatSide> = { 0: 'bottom', 1: 'right', 2: 'top', 3: 'left' };

/** Scale of the viewer's cards during their turn. */
export const openHandScale = 1.12;

/** Rotation of a completed trick's cards, in degrees. */
export const collectedCardAngles: readonly number[] = [-10, 6, -4, 9];

/** Width of a table, relative to its height, on which the viewer's open hand leaves the trick free. */
const widestTable = 0.55;

export function createHokmLayout(w: number, h: number, unit: number): HokmSceneLayout {
  const tableW = Math.min(w, widestTable * h);
  const oppCardW = Math.round(0.09 * tableW);
  return {
    w,
    h,
    unit,
    myCardW: Math.round(0.19 * tableW),
    myCardH: Math.round(0.27 * tableW),
    oppCardW,
    oppCardH: Math.round(oppCardW / 0.7),
    tableCx: 0.5 * w,
    tableCy: 0.46 * h,
  };
}

export const hokmSeatPosition = (seat: RelativeSeat): SeatSide => seatSides[seat];

/** A spectator sees seat 0 at the bottom. */
export function relativeHokmSeat(
  { seatIndex }: HokmPlayer,
  players: readonly HokmPlayer[],
  viewerId: UserId | null,
): RelativeSeat {
  const viewerSeat = players.find(({ id }) => id === viewerId)?.seatIndex ?? 0;
  const seat = (((seatIndex - viewerSeat) % 4) + 4) % 4;
  return seat === 1 || seat === 2 || seat === 3 ? seat : 0;
}

/**
 * Minimum CSS pixels from the hand's centre to the bottom. The viewer's badge then covers no rank; in landscape the hand
 * is beside the badge, and only the chat bar is below it.
 */
const spaceBelowHand = {
  portrait: { open: 190, closed: 162 },
  landscape: { open: 118, closed: 106 },
};

/** Centre of a player's cards. The viewer's open hand is higher than the closed one. */
export function seatAnchor(
  { h, myCardH, oppCardH, unit, w }: HokmSceneLayout,
  seat: RelativeSeat,
  isOpen = false,
) {
  if (seat === 1) return { x: 0.88 * w, y: 0.48 * h };
  if (seat === 3) return { x: 0.12 * w, y: 0.48 * h };
  if (seat === 2) return { x: 0.5 * w, y: 0.1 * h + 0.6 * oppCardH };
  const scale = isOpen ? openHandScale : 1;
  const raised = Math.round((isOpen ? 0.38 : 0.2) * myCardH);
  const space = spaceBelowHand[w > h ? 'landscape' : 'portrait'];
  const lowest = h - unit * (isOpen ? space.open : space.closed);
  return { x: 0.5 * w, y: Math.min(0.9 * h - 0.55 * myCardH * scale - raised, lowest) };
}

interface Fan {
  angleStep: number;
  arcStep: number;
  spacing: number;
}

const bySize = (count: number, many: number, some: number, few: number) =>
  count > 10 ? many : count > 8 ? some : few;

function openFan({ myCardH, myCardW, w }: HokmSceneLayout, count: number): Fan {
  const [cardW, cardH] = [myCardW * openHandScale, myCardH * openHandScale];
  const wanted = Math.round(cardW * bySize(count, 0.3268, 0.38, 0.4256));
  const most = Math.floor((0.83 * w - cardW) / (count - 1));
  return {
    angleStep: 6.5,
    arcStep: Math.round(0.055 * cardH),
    spacing: Math.max(1, count > 1 && most > 0 ? Math.min(wanted, most) : wanted),
  };
}

/** Position of card `index` in a fan of `count` cards on one side of the table. */
function fanPose(fan: Fan, anchor: { x: number; y: number }, side: SeatSide, index: number, count: number) {
  const middle = (count - 1) / 2;
  const step = index - middle;
  const angle = step * fan.angleStep;
  const lift = (middle - Math.abs(step)) * fan.arcStep;
  const along = step * fan.spacing;
  const { x, y } = anchor;
  const poses: Record<SeatSide, CardPose> = {
    bottom: { x: x + along, y: y - lift, angle },
    top: { x: x + along, y: y + lift, angle: -angle },
    left: { x: x + lift, y: y + along, angle: angle - 90 },
    right: { x: x - lift, y: y + along, angle: 90 - angle },
  };
  return poses[side];
}

export function myCardPose(layout: HokmSceneLayout, isOpen: boolean, index: number, count: number): CardPose {
  const { unit } = layout;
  const closed = { angleStep: 6.5, arcStep: 4.5 * unit, spacing: bySize(count, 14, 15, 18) * unit };
  const fan = isOpen ? openFan(layout, count) : closed;
  return fanPose(fan, seatAnchor(layout, 0, isOpen), 'bottom', index, count);
}

/** Offset of playable cards in the open hand; lifted cards add `liftedRise`. */
export const playableRise = ({ myCardH }: HokmSceneLayout) => Math.round(0.09 * myCardH * openHandScale);
export const liftedRise = ({ myCardH, unit }: HokmSceneLayout) =>
  Math.max(12 * unit, Math.round(0.16 * myCardH));

export function opponentCardPose(layout: HokmSceneLayout, seat: RelativeSeat, index: number, count: number) {
  const { unit } = layout;
  const fan = { angleStep: 4, arcStep: 3 * unit, spacing: bySize(count, 6, 7, 8) * unit };
  return fanPose(fan, seatAnchor(layout, seat), hokmSeatPosition(seat), index, count);
}

export const trickCardSize = ({ myCardH, myCardW }: HokmSceneLayout) => ({
  width: Math.round(0.68 * myCardW),
  height: Math.round(0.68 * myCardH),
});

export const trickCardAngle = (index: number) => (index % 4) * 6 - 9;

export function trickCardPose(layout: HokmSceneLayout, index: number, count: number): CardPose {
  const across = (index - (count - 1) / 2) * 0.55 * trickCardSize(layout).width;
  return { x: layout.tableCx + across, y: layout.tableCy, angle: trickCardAngle(index) };
}
