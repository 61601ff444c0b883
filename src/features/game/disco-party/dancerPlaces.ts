/** Units between neighbours, and the widest row. */
const wantedGap = 0.82;
const widestRow = 3.4;

const rowPlace = (place: number, count: number, gap: number) =>
  (place - (count - 1) / 2) * (count > 1 ? Math.min(gap, widestRow / (count - 1)) : gap);

/** From three dancers on, two dance behind the others. */
export const hasBackRow = (count: number) => count > 2;
const frontCount = (count: number) => (hasBackRow(count) ? count - 2 : Math.max(1, count));

const backRowZ = -1.15;
/** Raises the back row, which the front row would hide. */
export const podium = { width: 2, height: 0.5, depth: 1.05, z: backRowZ - 0.05 };

/** Where dancer `place` of `count` dances. */
export function getDiscoSeatPosition(place: number, count: number): { x: number; z: number } {
  const front = frontCount(count);
  if (place < front) return { x: rowPlace(place, front, wantedGap), z: 0 };
  return { x: rowPlace(place - front, 2, wantedGap * 1.1), z: backRowZ };
}

/** Distance from the middle of the front row to its last dancer. */
export const frontRowReach = (count: number) => getDiscoSeatPosition(frontCount(count) - 1, count).x;
