import { useState } from 'react';

/** The rows in the order of their first appearance, so that none moves under a finger when the server sorts anew. */
export function useSteadyOrder<Row extends { id: string }>(rows: readonly Row[] | undefined) {
  const [places] = useState(() => new Map<string, number>());
  for (const { id } of rows ?? []) if (!places.has(id)) places.set(id, places.size);
  const placeOf = ({ id }: Row) => places.get(id) ?? 0;
  return rows && [...rows].sort((a, b) => placeOf(a) - placeOf(b));
}
