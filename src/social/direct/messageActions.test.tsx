// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { encodeItemGift, encodeRoomInvite } from '#rules/chatMarkup.ts';
import { createConversation } from './conversation.ts';
import { MessageActions } from './MessageActions.tsx';
import { MessagePart } from './MessagePart.tsx';

/**
 * Both come from the app's own encoders, so the component has to recognise real markup. A
 * hand-written string could drift away from the format unnoticed.
 */
const gift = encodeItemGift({ itemId: 'avatar_frame_ice', itemName: 'قاب یخی' });
const invitation = encodeRoomInvite({ roomId: 'room', gameSlug: 'chess', gameName: 'شطرنج' });
/**
 * The order counts: the table's expectations are compared with the buttons as they follow each
 * other in the sheet.
 */
const [share, edit, remove] = ['اشتراک‌گذاری', 'ویرایش', 'حذف'];

let root: Root;

beforeEach(() => {
  // React's act expects this flag and warns without it.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // Has to come before rendering, so that a timer started by a press is a fake one that the test
  // can move forward.
  vi.useFakeTimers();
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  // Lifts the finger the test put down, with the same pointerId, while the components are still
  // mounted and can end the press.
  act(() => window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 })));
  act(() => root.unmount());
  document.body.replaceChildren();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// 'no sheet' means that no dialog opened at all. A dialog without buttons would give an empty list
// instead, so the two cases can't be confused.
test.each<[string, { message: string; isMine: boolean; asSupport?: boolean; offered: unknown[] }]>([
  ["a friend's text", { message: 'سلام', isMine: false, offered: [share] }],
  ["a friend's invitation", { message: invitation, isMine: false, offered: [share] }],
  ["a friend's gift", { message: gift, isMine: false, offered: ['no sheet'] }],
  ['an own text', { message: 'سلام', isMine: true, offered: [share, edit, remove] }],
  ['an own gift', { message: gift, isMine: true, offered: [edit, remove] }],
  ["a user's text to support", { message: 'سلام', isMine: false, asSupport: true, offered: ['no sheet'] }],
])('%s that is pressed long offers what can be done with it', (_name, given) => {
  const { asSupport = false, isMine, message, offered } = given;
  const cache = new QueryClient();
  const conversation = createConversation({ friendId: 'reza', userId: 'sara', token: 't', asSupport, cache });
  // The conversation belongs to sara, so a message is her own when she is its sender. The empty
  // defaults only satisfy the type checker, as both arrays have two entries.
  const [senderId = '', receiverId = ''] = isMine ? ['sara', 'reza'] : ['reza', 'sara'];
  const createdAt = '2026-01-05T10:00:00Z';
  const record = { id: '1', senderId, receiverId, message, isSeen: true, createdAt };
  act(() =>
    root.render(
      <QueryClientProvider client={cache}>
        <MemoryRouter>
          <MessagePart
            conversation={conversation}
            messages={[record]}
            previous={undefined}
            next={undefined}
            labelOf={() => undefined}
            watch={() => () => {}}
          />
          <MessageActions conversation={conversation} />
        </MemoryRouter>
      </QueryClientProvider>,
    ),
  );
  // React listens at the root container, so an event that didn't bubble up from the footer would
  // reach no handler.
  const traits = { bubbles: true, pointerType: 'touch', isPrimary: true, pointerId: 1 };
  // The press and the 600 ms that make it a long one share an act, so what the timer changes is
  // rendered before the sheet is looked up.
  act(() => {
    document.querySelector('.message-footer')?.dispatchEvent(new PointerEvent('pointerdown', traits));
    vi.advanceTimersByTime(600);
  });
  const sheet = document.querySelector('[role="dialog"]');
  const buttons = [...(sheet?.querySelectorAll('.sheet-content button') ?? [])];
  expect(sheet ? buttons.map(({ textContent }) => textContent) : ['no sheet']).toEqual(offered);
});
