import type { SeatedPlayer } from './module.ts';

/** A player without any items, for tests and for matches between bots: `ids.map(plainSeat)`. */
export const plainSeat = (id: string, seatIndex: number): SeatedPlayer => ({
  id,
  userId: id,
  avatarUrl: null,
  seatIndex,
  items: {},
  skinItemId: null,
});
