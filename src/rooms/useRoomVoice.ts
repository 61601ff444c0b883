import { useEffect } from 'react';
import { useStore } from 'zustand';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { sessionStore } from '#core/session/store.ts';
import { joinVoice, leaveVoice, unlockAudio } from '#core/voice/controls.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { isTool } from './match/matchPage.ts';

const gestures = ['touchstart', 'pointerdown', 'click'] as const;

/**
 * Members hear each other in the lobby and in the match. The shell ends it when the user goes elsewhere.
 * `room` is null until the user may meet its members.
 */
export function useRoomVoice(token: string, room: RoomRecord | null) {
  const user = useStore(sessionStore, (session) => session.user);

  useEffect(() => {
    if (!user || !room || isTool(room.game.slug) || isPendingRoomLeave(room.id)) return;
    if (user.chatBanUntil && Date.parse(user.chatBanUntil) > Date.now()) {
      leaveVoice();
    } else if (room.players.some(({ userUuid }) => userUuid === user.id)) {
      joinVoice(room.id, token, { userUuid: user.id, userId: user.userId, avatarUrl: user.avatarUrl });
    }
  }, [user, room, token]);

  useEffect(() => {
    for (const gesture of gestures) {
      window.addEventListener(gesture, unlockAudio, { capture: true, passive: true });
    }
    return () => {
      for (const gesture of gestures) window.removeEventListener(gesture, unlockAudio, { capture: true });
    };
  }, []);
}
