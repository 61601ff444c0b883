import { useStore } from 'zustand';
import type { UserId } from '#rules/records/ids.ts';
import { voiceStore } from './store.ts';

/** Voice states to show on the seats of a room, by UUID. */
export function useVoiceMarks() {
  const participants = useStore(voiceStore, (voice) => voice.participants);
  return (userUuid: UserId) => {
    const participant = participants.find((entry) => entry.userUuid === userUuid);
    return { isTalking: participant?.isMuted === false, isDeafened: participant?.isDeafened === true };
  };
}
