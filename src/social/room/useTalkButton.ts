/*
 * Turns a press on an element into unmuting one room's voice chat for as long as the press lasts.
 * The press stores its pointer id in state; one effect then waits for that pointer's release,
 * another unmutes once the status is 'joined', and the cleanup of the first mutes again on
 * release, lock or unmount. Voice state comes from the shared voiceStore and counts only while its
 * roomId is this room.
 */
import { type PointerEvent, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isRoomGoneError } from '#core/match/roomReturn.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { retryConnection, setMuted, unlockAudio } from '#core/voice/controls.ts';
import { voiceStore } from '#core/voice/store.ts';
import { clickForOtherFingers } from './otherFingers.ts';

const releases = ['pointerup', 'pointercancel', 'lostpointercapture'] as const;

/** Push to talk: the user is heard while he holds the button. A press before the voice chat is joined waits for it. */
export function useTalkButton(roomId: string, isLocked: boolean) {
  const status = useStore(voiceStore, (voice) => (voice.roomId === roomId ? voice.status : 'idle'));
  const isTalking = useStore(voiceStore, (voice) => voice.roomId === roomId && !voice.isMuted);
  /** Id of the pointer that holds the button. */
  const [holder, setHolder] = useState<number | null>(null);
  // Setting state while rendering makes React render again before any effect runs, so a press
  // during a lock never unmutes.
  if (isLocked && holder !== null) setHolder(null);

  useEffect(() => {
    if (holder === null) return;
    const end = new AbortController();
    const letGo = () => setHolder(null);
    for (const release of releases) {
      window.addEventListener(release, ({ pointerId }) => pointerId === holder && letGo(), {
        signal: end.signal,
      });
    }
    clickForOtherFingers(end.signal);
    window.addEventListener('blur', letGo, { signal: end.signal });
    document.addEventListener('visibilitychange', letGo, { signal: end.signal });
    return () => {
      end.abort();
      // The store may belong to another room by now, whose mute state must stay as it is.
      if (voiceStore.getState().roomId === roomId) setMuted(true);
    };
  }, [holder, roomId]);

  const canTalk = holder !== null && status === 'joined';
  useEffect(() => {
    if (canTalk) setMuted(false);
  }, [canTalk]);

  useEffect(
    () =>
      voiceStore.subscribe((voice, before) => {
        const { error } = voice;
        // Subscribers run on each store change, so the comparison keeps one error from being shown
        // again at every later update.
        if (voice.roomId !== roomId || !error || error === before.error) return;
        // Lobby and match page handle a lost room themselves.
        if (!isRoomGoneError({ message: error })) showToast(error);
      }),
    [roomId],
  );

  const reconnect = () => {
    unlockAudio();
    retryConnection();
  };
  return {
    isTalking,
    hasFailed: status === 'failed',
    reconnect,
    press(event: PointerEvent<HTMLElement>) {
      // A second finger is ignored while the first holds the button.
      if (event.button !== 0 || holder !== null) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      setHolder(event.pointerId);
      if (status === 'failed') reconnect();
      else unlockAudio();
    },
  };
}

export type Talk = ReturnType<typeof useTalkButton>;
