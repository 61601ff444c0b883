/*
 * Passes a room's record on to the page and the match stores. A user who is not among its players
 * goes back to the room list. Otherwise the room is kept, and its active match is either taken
 * over with its state or requested anew.
 */
import { matchSyncStore, setBootstrap } from '#core/match/matchSyncStore.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { keepActiveGame, type MatchPage, readPageGame, requestSync } from './matchPage.ts';

/** Takes over what the room's record tells of its match. */
export function takeRoomMatch(page: MatchPage, room: RoomRecord) {
  if (!room.players.some((player) => player.userUuid === page.userId)) {
    page.returnToRoomList(room.gameId);
    return;
  }
  page.rememberMembership(room.gameId);
  page.store.setState({ room });
  if (!room.activeMatch) return;
  const { matchId, gameSlug, version = 0 } = room.activeMatch;
  const state = room.activeMatch.state ?? readPageGame(page.roomId)?.state;
  const held = matchSyncStore.getState();
  // Held version 7 outdates a record with version 5, while equal versions are taken over again.
  const isOutdated = held.matchId === matchId && held.version > version;
  if (!state || isOutdated) {
    requestSync(page, matchId);
    return;
  }
  const { roomId } = page;
  setBootstrap({ roomId, matchId, gameSlug, version, state });
  keepActiveGame({ roomId, matchId, gameSlug, state });
}
