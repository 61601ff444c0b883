/*
 * Fetches the room's record and turns it into what the page shows. loadMatch starts the request
 * and drops the response once its returned function has run or the user is leaving the room.
 * takeRoom then checks membership, stores the room and either stores its match or asks the server
 * for a sync.
 */
import { matchSyncStore, setBootstrap } from '#core/match/matchSyncStore.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { ApiError } from '#core/rest/apiError.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { requestRoom } from '../visit/requestRoom.ts';
import { isMember } from '../visit/roomVisit.ts';
import { untilAnswered } from '../visit/untilAnswered.ts';
import { type MatchPage, readPageGame, requestSync, storeMatch } from './matchPage.ts';

/** Updates the match from the room's record. */
function takeRoom(page: MatchPage, room: RoomRecord) {
  const { roomId, store, userId } = page;
  if (!isMember(room, userId)) {
    page.returnToRoomList(room.gameId);
    return;
  }
  page.rememberMembership(room.gameId);
  store.setState({ room });
  if (!room.activeMatch) return;
  const { matchId, gameSlug, version = 0 } = room.activeMatch;
  // The record may lack a state; the one already on the page then serves, and with neither a sync
  // is requested.
  const state = room.activeMatch.state ?? readPageGame(roomId)?.state;
  const held = matchSyncStore.getState();
  // Holding version 6 of this match makes a record at 5 outdated, so newer play is not
  // overwritten; an equal version, or another match, is stored.
  const isOutdated = held.matchId === matchId && held.version > version;
  if (!state || isOutdated) {
    requestSync(page, matchId);
    return;
  }
  storeMatch({ roomId, matchId, gameSlug, version, state }, setBootstrap);
}

/** Loads the room with its match. Returns a function that makes it ignore the response. */
export function loadMatch(page: MatchPage): () => void {
  const { roomId } = page;
  let isCurrent = true;
  const isWanted = () => isCurrent && !isPendingRoomLeave(roomId);

  async function load() {
    try {
      const room = await untilAnswered(() => requestRoom(page), isWanted);
      if (isWanted()) takeRoom(page, room);
    } catch (error) {
      // A failure after the page was left would otherwise show a message or navigate.
      if (!isWanted()) return;
      if (error instanceof ApiError && error.statusCode === 404) page.returnToRoomList();
      else showFailure(error, 'بارگذاری اتاق بازی انجام نشد');
    }
  }
  // A page that is being left does not need its room, which may be deleted already.
  if (isWanted() && !page.store.getState().leftGame) void load();
  return () => {
    isCurrent = false;
  };
}
