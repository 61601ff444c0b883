import { useEffect } from 'react';
import { useStore } from 'zustand';
import { getServerNow } from '#core/match/clock.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { joinVoice, leaveVoice } from '#core/voice/controls.ts';
import { isTool } from '#rules/catalogue.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { isMember } from './roomVisit.ts';

/**
 * Joins the room's voice chat in lobby and match. The shell leaves it when the user goes elsewhere. `room` is null
 * until the user may hear its members.
 */
export function useRoomVoice(room: RoomRecord | null) {
  const user = useStore(sessionStore, (session) => session.user);

  useEffect(() => {
    if (!user || !room || isTool(room.game.slug) || isPendingRoomLeave(room.id)) return;
    if (user.chatBanUntil && Date.parse(user.chatBanUntil) > getServerNow()) {
      leaveVoice();
    } else if (isMember(room, user.id)) {
      joinVoice(room.id, readSessionToken(), {
        userUuid: user.id,
        userId: user.userId,
        avatarUrl: user.avatarUrl,
      });
    }
  }, [user, room]);
}
