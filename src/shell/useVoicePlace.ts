import { useEffect } from 'react';
import { matchPath } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { leaveVoice } from '#core/voice/controls.ts';

const voicePaths = ['/rooms/:roomId', '/rooms/:roomId/lobby', '/rooms/:roomId/game'];

/** Id of the room whose lobby or match is shown; null for other paths. */
const getVoiceRoomId = (path: string) =>
  voicePaths.map((pattern) => matchPath(pattern, path)?.params.roomId).find(Boolean) ?? null;

/** Leaves the voice chat when the user leaves the room's pages or signs out. */
export function useVoicePlace(path: string) {
  const token = useStore(sessionStore, (session) => session.token);
  const roomId = getVoiceRoomId(path);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another session has to join anew
  useEffect(() => {
    if (roomId) return leaveVoice;
  }, [roomId, token]);
}
