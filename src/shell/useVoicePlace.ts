import { useEffect } from 'react';
import { matchPath } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { leaveVoice } from '#core/voice/controls.ts';

const voicePaths = ['/rooms/:roomId', '/rooms/:roomId/lobby', '/rooms/:roomId/game'];

/** The room whose lobby or match this is; null everywhere else. */
const getVoiceRoomId = (path: string) =>
  voicePaths.map((pattern) => matchPath(pattern, path)?.params.roomId).find(Boolean) ?? null;

/** A room's voice ends where its pages end, and with the session that joined it. */
export function useVoicePlace(path: string) {
  const token = useStore(sessionStore, (session) => session.token);
  const roomId = getVoiceRoomId(path);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another session has to join anew
  useEffect(() => {
    if (roomId) return leaveVoice;
  }, [roomId, token]);
}
