import { useCallback, useEffect, useRef, useState } from 'react';
import { speechBubbleMs } from '#board-kit/seats/SpeechBubble.tsx';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomChatMessage } from '#rules/records/social.ts';

/**
 * The latest chat message of each player, by UUID, for the bubbles over the seats. Messages are removed when their
 * bubble has closed, so that a player can write the same text again.
 */
export function useFloatingMessages() {
  const [messages, setMessages] = useState<ReadonlyMap<UserId, string>>(new Map());
  const timers = useRef(new Map<UserId, ReturnType<typeof setTimeout>>());

  useEffect(() => {
    const running = timers.current;
    return () => {
      for (const timer of running.values()) clearTimeout(timer);
    };
  }, []);

  const show = useCallback(({ message, userUuid }: RoomChatMessage) => {
    setMessages((before) => new Map(before).set(userUuid, message));
    clearTimeout(timers.current.get(userUuid));
    const remove = () =>
      setMessages((before) => new Map([...before].filter(([author]) => author !== userUuid)));
    timers.current.set(userUuid, setTimeout(remove, speechBubbleMs));
  }, []);
  return { messages, show };
}
