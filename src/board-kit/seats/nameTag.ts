import { useEffect } from 'react';
import { createStore } from 'zustand/vanilla';
import { getMessageDisplayText } from '#core/chatMarkup.ts';
import { voiceStore } from '#core/voice/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import './nameTag.css';

/** The latest chat messages, by UUID of their authors. */
const writtenStore = createStore<{ messages: ReadonlyMap<UserId, string> }>()(() => ({
  messages: new Map(),
}));

/** For boards without badges: shows the messages at the players' names. */
export function useWrittenMessages(messages: ReadonlyMap<UserId, string>) {
  useEffect(() => writtenStore.setState({ messages }), [messages]);
  useEffect(() => () => writtenStore.setState({ messages: new Map() }), []);
}

const sideMargin = 6;

/** Keeps the bubble inside the view, as the name may be close to its edge. Reads the layout once for each message. */
function showBubble(tag: HTMLElement, text: string) {
  const bubble = document.createElement('span');
  bubble.className = 'name-tag-bubble';
  bubble.dir = 'auto';
  bubble.textContent = text;
  tag.append(bubble);
  const view = tag.parentElement?.getBoundingClientRect();
  const { left, right } = bubble.getBoundingClientRect();
  if (view) {
    const shift = Math.max(0, view.left + sideMargin - left) - Math.max(0, right - view.right + sideMargin);
    bubble.style.left = `calc(50% + ${shift}px)`;
  }
  return bubble;
}

interface NameTag {
  element: HTMLElement;
  /** Adds the name to the view; returns a function that removes it. */
  attach(view: HTMLElement): () => void;
}

/** A player's name for a 3D view. With an id it has signs while he talks, and shows what he writes. */
export function createNameTag(name: string, playerId: UserId | null, className: string): NameTag {
  const element = document.createElement('div');
  element.className = `name-tag ${className}`;
  const label = document.createElement('span');
  label.className = 'block truncate';
  label.dir = 'auto';
  label.textContent = name;
  element.append(label);

  let message: string | undefined;
  let bubble: HTMLElement | null = null;
  const update = () => {
    const speaker = voiceStore.getState().participants.find(({ userUuid }) => userUuid === playerId);
    element.classList.toggle('is-talking', speaker?.isMuted === false);
    const written = playerId ? writtenStore.getState().messages.get(playerId) : undefined;
    if (written === message) return;
    message = written;
    bubble?.remove();
    bubble = written ? showBubble(element, getMessageDisplayText(written)) : null;
  };
  return {
    element,
    attach(view) {
      view.append(element);
      const stopFollowing = [voiceStore.subscribe(update), writtenStore.subscribe(update)];
      update();
      return () => {
        for (const stop of stopFollowing) stop();
        element.remove();
      };
    },
  };
}
