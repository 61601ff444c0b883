/*
 * Fetches the room once for the lobby page and decides where the user belongs. A member gets the
 * room in the store and goes on to the match if one is running; others stay as visitors or are
 * sent away, depending on the room's status and their past membership. The returned function does
 * not abort the request but makes its outcome count for nothing.
 */
import { showToast } from '#core/messages/toastStore.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { requestRoom } from '../visit/requestRoom.ts';
import { isMember } from '../visit/roomVisit.ts';
import { untilAnswered } from '../visit/untilAnswered.ts';
import {
  goToGamePage,
  type LobbyPage,
  leaveGoneRoom,
  leaveLostRoom,
  showLobbyError,
  syncActiveGameFromRoom,
} from './lobbyPage.ts';

const runningText = 'بازی این اتاق شروع شده است. بعد از پایانش می‌توانید وارد شوید.';

/** Loads the room. Returns a function that makes it ignore the response. */
export function loadLobby(page: LobbyPage): () => void {
  const { roomId, store, userId } = page;
  let isCurrent = true;

  async function load() {
    store.setState({ isLoading: true, error: null });
    try {
      // Without a network the room may well exist.
      const room = await untilAnswered(
        () => requestRoom(page),
        () => isCurrent,
      );
      if (!isCurrent) return;
      if (!isMember(room, userId)) {
        const isRunning = room.status === 'in_game';
        if (isRunning && !page.wasRoomMember()) showToast(runningText, 'info');
        // Only somebody who never was a member and finds the room not in a game stays here and
        // sees it.
        if (isRunning || page.wasRoomMember()) leaveLostRoom(page, room.gameId);
        else store.setState({ room });
        return;
      }
      store.setState({ room });
      page.rememberMembership(room.gameId);
      syncActiveGameFromRoom(page, room);
      if (room.status === 'in_game' && room.activeMatch) goToGamePage(page);
    } catch (error) {
      if (!isCurrent) return;
      if (error instanceof ApiError && error.statusCode === 404) {
        leaveGoneRoom(page);
        return;
      }
      const message = error instanceof Error && error.message ? error.message : 'بارگذاری اتاق ناموفق بود';
      console.error(
        `%c[NuVaro][lobby] loadRoom failed (roomId=${roomId})\n→ ${message}`,
        'color:#ef4444;font-weight:bold',
        error,
      );
      showLobbyError(page, message);
    } finally {
      // A cancelled load leaves the flag alone, since a newer load on the same store may have set
      // it.
      if (isCurrent) store.setState({ isLoading: false });
    }
  }
  void load();
  return () => {
    isCurrent = false;
  };
}
