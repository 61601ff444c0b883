import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { characterPlayer } from '../../realtime/characterPlayers.ts';
import type { RealtimeGame } from '../../realtime/game.ts';
import { Court } from './court.ts';

/** Two teams of equal size; the order of the players' ids decides who plays in which. */
export const volleyball = {
  acceptsSeats: ({ length }) => length % 2 === 0,
  create({ players }): RealtimeArenaState {
    const sorted = [...players].sort((a, b) => a.id.localeCompare(b.id));
    return {
      game: 'volleyball',
      status: 'playing',
      players: sorted.map(characterPlayer),
      score: Object.fromEntries(sorted.map(({ id }) => [id, 0])),
    };
  },
  begin: (start) => new Court(start),
} satisfies RealtimeGame;
