/*
 * Colours a member's name by team or seat. Volleyball splits the connected players by the order of
 * their ids, the other two games go by seat, and the rest get no class.
 */
import { getLudoSeats } from '#runtime/rules/ludo/ludo.ts';
import type { RoomPlayer, RoomRecord } from '#runtime/rules/records/room.ts';

const red = 'text-[#ff8080]!';
const blue = 'text-[#7cc4ff]!';
const ludoColorTextClasses = [
  'text-[#E23B3B]!',
  'text-[#3B82F6]!',
  'text-[#F0AE12]!',
  'text-[#3ECD54]!',
] as const;

const seatOf = ({ players }: RoomRecord, member: RoomPlayer) => member.seatIndex ?? players.indexOf(member);

/** Class of a member's name in games where a seat means a team or a colour. */
export function teamColorClass(room: RoomRecord, member: RoomPlayer): string | undefined {
  const { players } = room;
  switch (room.game.slug) {
    case 'volleyball': {
      // The order shifts with connections: a, b and c are red, blue and red, but once a
      // disconnects, b becomes red. Filtering makes a new array, so the sort leaves the room's
      // players alone.
      const present = players
        .filter((player) => player.isConnected)
        .sort((a, b) => a.userUuid.localeCompare(b.userUuid));
      const position = present.indexOf(member);
      if (position < 0) return undefined;
      return position % 2 === 0 ? red : blue;
    }
    case 'hokm_pasoor':
      return seatOf(room, member) % 2 === 0 ? red : blue;
    case 'ludo': {
      // Sorts a copy, because seatOf falls back to a player's index in the original.
      const bySeat = [...players].sort((a, b) => seatOf(room, a) - seatOf(room, b));
      return ludoColorTextClasses[getLudoSeats(players.length)[bySeat.indexOf(member)] ?? 0];
    }
    default:
      return undefined;
  }
}
