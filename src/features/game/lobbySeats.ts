import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';

export const seatOf = ({ players }: RoomRecord, member: RoomPlayer) =>
  member.seatIndex ?? players.indexOf(member);

/** Colour of a name by team: the members of the two teams alternate in seat order. */
export const teamNameClass = (place: number) => (place % 2 === 0 ? 'text-[#ff8080]!' : 'text-[#7cc4ff]!');
