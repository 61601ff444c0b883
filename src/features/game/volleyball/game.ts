/*
 * Describes volleyball to the game kit: how its board is loaded, which media and items it uses,
 * and what it tells players before the start. The board's code is imported only when load is
 * called.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { characterGameMedia } from '#board-kit/gameMedia.ts';
import { markNobody, noLine } from '#board-kit/seats/turnMarks.ts';
import type { RealtimeArenaState } from '#rules/records/realtime.ts';
import { teamNameClass } from '../lobbySeats.ts';

export const volleyball: Game<RealtimeArenaState> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {},
  media: characterGameMedia(),
  isHeavy: true,
  seats: null,
  turnMark: markNobody,
  line: noLine,
  hasTutorial: false,
  ending: { kind: 'none' },
  settings: [],
  items: characterChoice,
  // Only an odd number gets the hint, so 0 players get none.
  startHint: (playerCount) =>
    playerCount % 2 === 1 ? 'برای شروع والیبال دو تیم هم‌اندازه لازم است (۲، ۴ یا ۶ بازیکن)' : null,
  /** The server assigns the teams in the order of the players' ids. */
  nameClass({ players }, member) {
    // The filter returns a new array, so sorting it leaves the order of players untouched.
    const present = players
      .filter(({ isConnected }) => isConnected)
      .sort((a, b) => a.userUuid.localeCompare(b.userUuid));
    // Compares by identity, so member must be an object out of players itself; a disconnected one
    // is not found and gets no class.
    const place = present.indexOf(member);
    return place < 0 ? undefined : teamNameClass(place);
  },
};
