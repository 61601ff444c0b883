/**
 * By how many places the rows in sight, the first of which was at `first`, have moved. The median: single rows may have
 * jumped to the other end of the list.
 */
export function findShift(inSight: readonly string[], first: number, keys: readonly string[]): number {
  const places = new Map(inSight.map((key, index) => [key, first + index]));
  const shifts: number[] = [];
  keys.forEach((key, index) => {
    const place = places.get(key);
    if (place !== undefined) shifts.push(index - place);
  });
  return shifts.sort((one, other) => one - other)[Math.floor(shifts.length / 2)] ?? 0;
}
