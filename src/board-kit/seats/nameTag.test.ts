// @vitest-environment jsdom
import { act, createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { voiceStore } from '#core/voice/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { createNameTag, useWrittenMessages } from './nameTag.ts';

const sara = 'sara' as UserId;

/**
 * Renders nothing; it only runs the hook, whose effect hands the messages to the store that name
 * tags follow.
 */
function Board({ messages }: { messages: [UserId, string][] }) {
  useWrittenMessages(new Map(messages));
  return null;
}

it('shows at the name who talks and what he writes', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const view = document.createElement('div');
  const root = createRoot(document.createElement('div'));
  // The async `act` lets the hook's effects run before the next expectation reads the tag.
  const write = (...messages: [UserId, string][]) =>
    act(async () => root.render(createElement(Board, { messages })));
  const talk = (isMuted: boolean) => {
    const person = { userUuid: sara, userId: '1', avatarUrl: null, isMuted, isDeafened: false };
    voiceStore.setState({ participants: [person] });
  };
  talk(true);
  // The player is already in the voice store, muted, so this first checks the update that `attach`
  // makes by itself, then the one that comes through the subscription.
  const { element, attach } = createNameTag('سارا', sara, '');
  const remove = attach(view);
  expect(element.className).not.toContain('is-talking');
  talk(false);
  expect(element.className).toContain('is-talking');

  // The second message must replace the first bubble, so the text is the name and the last message
  // alone.
  await write([sara, 'سلام']);
  await write([sara, 'بریم']);
  expect(view.textContent).toBe('سارابریم');
  await write();
  expect(view.textContent).toBe('سارا');
  remove();
  // After removal the tag no longer follows the stores, so muting leaves the class as it was.
  talk(true);
  expect(element.className).toContain('is-talking');
  expect(view.childElementCount).toBe(0);
  await act(async () => root.unmount());
});
