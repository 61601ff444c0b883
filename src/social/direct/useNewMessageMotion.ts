import { useLayoutEffect, useRef } from 'react';
import type { DirectMessage } from '#rules/records/social.ts';
import { type Conversation, scrollToEnd } from './conversation.ts';

/** Closer than this to the end, the list follows new messages. */
const nearEndPx = 80;
const slideMs = 220;

/** Slides the messages up when a new one arrives, unless the user is reading further above. */
export function useNewMessageMotion(
  conversation: Conversation,
  list: HTMLElement,
  messages: readonly DirectMessage[],
) {
  const newest = messages.at(-1);
  const before = useRef({ newest, height: 0, hadUpload: false });
  useLayoutEffect(() => {
    const was = before.current;
    const height = list.scrollHeight;
    const hadUpload = conversation.store.getState().upload !== null;
    before.current = { newest, height, hadUpload };
    const isNew =
      newest && was.newest && newest.id !== was.newest.id && newest.createdAt > was.newest.createdAt;
    const offset = -list.scrollTop;
    // A sent file takes the place of its upload, without a movement.
    if (!isNew || was.hadUpload || offset >= nearEndPx) return;
    if (offset > 1) return scrollToEnd(conversation);
    const growth = Math.min(height - was.height, list.clientHeight);
    list.firstElementChild?.animate([{ transform: `translateY(${growth}px)` }, { transform: 'none' }], {
      duration: slideMs,
      easing: 'cubic-bezier(0.22, 1, 0.36, 1)',
    });
  });
}
