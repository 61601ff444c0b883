/** A sorted copy. Rows without a readable time are last; equal rows keep their order. */
export function newestFirst<Row>(
  rows: readonly Row[],
  timeOf: (row: Row) => string | null | undefined,
): Row[] {
  return rows
    .map((row) => ({ row, time: Date.parse(timeOf(row) ?? '') || 0 }))
    .sort((first, second) => second.time - first.time)
    .map(({ row }) => row);
}
