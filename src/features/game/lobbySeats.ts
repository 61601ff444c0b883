import type { RoomPlayer, RoomRecord } from '#runtime/rules/records/room.ts';

export const seatOf = ({ players }: RoomRecord, member: RoomPlayer) =>
  member.seatIndex ?? players.indexOf(member);

/** Two teams, whose members take turns in the order of seats. */
export const teamNameClass = (place: number) => (place % 2 === 0 ? 'text-[#ff8080]!' : 'text-[#7cc4ff]!');
