// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { encodeChatImage, encodeChatVideo, encodeChatVoice } from '#core/chatMarkup.ts';
import { encodeChatReply } from '#rules/chatMarkup.ts';
import { MessageBubble, type MessageBubbleProps } from './MessageBubble.tsx';

const onReply = vi.fn();
const onLongPress = vi.fn();
/**
 * On the page's own origin, because a picture address on a foreign host is shown as plain text.
 */
const upload = `${location.origin}/Nuvaro/chat_upload/file`;
const messageId = '44444444-4444-4444-8444-444444444444';

let root: Root;

/**
 * Given props replace both default listeners: `{ onLongPress }` alone leaves the bubble without
 * `onReply`. A second call updates the mounted bubble rather than adding another.
 */
function show(message: string, props: Partial<MessageBubbleProps> = { onReply, onLongPress }) {
  act(() =>
    root.render(
      <QueryClientProvider client={new QueryClient()}>
        <MemoryRouter>
          <MessageBubble
            isMine
            isSeen={false}
            createdAt="2026-01-05T10:00:00Z"
            message={message}
            {...props}
          />
        </MemoryRouter>
      </QueryClientProvider>,
    ),
  );
}

/**
 * Throws with the selector, so a missing element fails at its cause.
 */
function find(selector: string): Element {
  const element = document.querySelector(selector);
  if (!element) throw new Error(`There is no ${selector}`);
  return element;
}

/**
 * An offset of -80 thus becomes a `clientX` of 220.
 */
const start = { x: 300, y: 100 };

/** Positions are relative to the beginning of the press. */
function point(type: string, x = 0, y = 0, selector = '.message-footer', pointerId = 1) {
  const place = { clientX: start.x + x, clientY: start.y + y };
  // Pointer 1 is the first finger; another id makes an event of a further finger, which is not
  // primary.
  const traits = { bubbles: true, cancelable: true, pointerType: 'touch', isPrimary: pointerId === 1 };
  act(() => {
    find(selector).dispatchEvent(new PointerEvent(type, { ...traits, ...place, pointerId }));
  });
}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  // jsdom has no pointer capture.
  Object.assign(HTMLElement.prototype, {
    // Stubs that do nothing, so that the bubble can ask for capture without an error.
    setPointerCapture: () => {},
    hasPointerCapture: () => false,
  });
  root = createRoot(document.body.appendChild(document.createElement('div')));
});
afterEach(() => {
  // Ends a press that a test has left open. It needs a mounted bubble, since `find` throws without
  // one.
  point('pointerup');
  act(() => root.unmount());
  // Also removes the button that a test adds beside the bubble.
  document.body.replaceChildren();
  vi.clearAllMocks();
  vi.useRealTimers();
});

describe('a swipe', () => {
  // Each row holds the moves, whether the release replies, and the shift before it. 56 pixels to
  // the left are the least that replies, and the shift stops at 88 even after 250. The last
  // position counts, so going back to 20 cancels. The first clear direction decides: after 13
  // pixels upwards, 80 to the left are no swipe, while a swipe that has begun survives a later
  // move upwards.
  test.each<[name: string, path: [x: number, y: number][], replies: boolean, shift: string]>([
    ['of 55 pixels', [[-55, 0]], false, '55'],
    ['of 56 pixels', [[-56, 0]], true, '56'],
    ['across the screen', [[-250, 20]], true, '88'],
    [
      'that returns',
      [
        [-80, 0],
        [-20, 0],
      ],
      false,
      '20',
    ],
    ['to the right', [[80, 0]], false, ''],
    [
      'that goes on upwards',
      [
        [-20, 0],
        [-70, -200],
      ],
      true,
      '70',
    ],
    [
      'that began as scrolling',
      [
        [-2, -13],
        [-80, -13],
      ],
      false,
      '',
    ],
  ])('%s', (_, path, replies, shift) => {
    show('سلام');
    point('pointerdown');
    for (const [x, y] of path) point('pointermove', x, y);
    // Reads the digits of the custom property; a row without a shift gives an empty text.
    expect(
      find('.message-row')
        .getAttribute('style')
        ?.match(/--swipe: (\d+)/)?.[1] ?? '',
    ).toBe(shift);
    point('pointerup');
    expect(onReply).toHaveBeenCalledTimes(replies ? 1 : 0);
    expect(onLongPress).not.toHaveBeenCalled();
    // The release takes the shift away, whether it replied or not.
    expect(find('.message-row').getAttribute('style') ?? '').not.toContain('--swipe');
  });

  test('needs a listener, and a second finger has no say', () => {
    show('سلام', { onLongPress });
    point('pointerdown');
    point('pointermove', -80);
    expect(find('.message-row').getAttribute('style') ?? '').not.toContain('--swipe');

    show('سلام');
    // Ends the press begun without `onReply`, so that the next one starts afresh.
    point('pointerup');
    point('pointerdown');
    // The second finger alone travels 80 pixels, enough for a reply if it were heeded; the first
    // one is lifted where it began.
    point('pointerdown', 0, 0, '.message-footer', 2);
    point('pointermove', -80, 0, '.message-footer', 2);
    point('pointerup', -80, 0, '.message-footer', 2);
    point('pointerup');
    expect(onReply).not.toHaveBeenCalled();
  });
});

describe('a long press', () => {
  // The borders of both limits: 479 ms is too short, 480 ms with 10 pixels still fires, and 11
  // pixels cancel.
  test.each<[ms: number, move: number, fires: boolean]>([
    [479, 0, false],
    [480, 10, true],
    [480, 11, false],
  ])('of %d ms with a move of %d pixels fires: %s', (ms, move, fires) => {
    show('سلام', { onLongPress });
    point('pointerdown');
    point('pointermove', 0, move);
    vi.advanceTimersByTime(ms);
    point('pointerup');
    expect(onLongPress).toHaveBeenCalledTimes(fires ? 1 : 0);
  });

  test('ends in no swipe and in no click on what it has opened', () => {
    show('سلام');
    point('pointerdown');
    // Past the 480 ms, so the long press has fired before the move, which would otherwise be far
    // enough for a reply.
    vi.advanceTimersByTime(500);
    point('pointermove', -80);
    point('pointerup', -80);
    expect(onLongPress).toHaveBeenCalledOnce();
    expect(onReply).not.toHaveBeenCalled();

    // Stands for a menu opened under the finger. The first click after the release is swallowed
    // before it reaches the button, and the next one gets through.
    const menu = document.body.appendChild(document.createElement('button'));
    const onClick = vi.fn();
    menu.addEventListener('click', onClick);
    const click = () => menu.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
    click();
    expect(onClick).not.toHaveBeenCalled();
    click();
    expect(onClick).toHaveBeenCalledOnce();
  });

  test('of a message that has been deleted meanwhile does nothing', () => {
    show('سلام');
    point('pointerdown');
    // Takes the bubble away while the press is running; its timer must not call the listener
    // afterwards.
    act(() => root.render(null));
    vi.advanceTimersByTime(500);
    expect(onLongPress).not.toHaveBeenCalled();
    // The cleanup sends a `pointerup` to the footer and needs a bubble there.
    show('سلام');
  });
});

test('a picture can be swiped and held, and opens only after a tap', () => {
  show(encodeChatImage(upload));
  // Counts the clicks that reach the link, and prevents them so that jsdom does not try to
  // navigate.
  const opens = vi.fn((event: Event) => event.preventDefault());
  find('a').addEventListener('click', opens);
  const click = () =>
    find('a').dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }));
  point('pointerdown', 0, 0, 'a');
  point('pointermove', -80, 0, 'a');
  point('pointerup', -80, 0, 'a');
  expect(onReply).toHaveBeenCalledOnce();
  // Browsers can send a click after a release; this one follows the swipe and must not open the
  // picture.
  click();

  point('pointerdown', 0, 0, 'a');
  vi.advanceTimersByTime(500);
  point('pointerup', 0, 0, 'a');
  expect(onLongPress).toHaveBeenCalledOnce();
  click();
  expect(opens).not.toHaveBeenCalled();

  // A press without movement or delay leaves its click alone, so the suppression does not outlast
  // the earlier gestures.
  point('pointerdown', 0, 0, 'a');
  point('pointerup', 0, 0, 'a');
  click();
  expect(opens).toHaveBeenCalledOnce();
});

// Each selector names an element with a use of its own for a press. Holding it for 500 ms and then
// moving 80 pixels would otherwise set off a gesture of the bubble.
test.each([
  ['a mention', 'بپرس از @100200300400', '.message-text button'],
  ['an invitation', `[ROOM_INVITE:${messageId}]`, 'a'],
  ['a video', encodeChatVideo(upload), 'video'],
  ['a play button', encodeChatVoice(upload, 5), 'button'],
])('%s keeps its own presses', (_, message, selector) => {
  show(message);
  point('pointerdown', 0, 0, selector);
  vi.advanceTimersByTime(500);
  point('pointermove', -80, 0, selector);
  point('pointerup', -80, 0, selector);
  // Joins the calls of both listeners, so an empty array proves that neither ran.
  expect([onReply, onLongPress].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

// Markup that fails its checks, by a foreign host or by having no text after the quote, stays
// visible in full instead of vanishing.
test.each([
  ['a foreign picture', '[CHAT_IMAGE:https://elsewhere.example/Nuvaro/chat_upload/a.jpg]'],
  ['a reply to nothing', `[CHAT_REPLY:${messageId}|hi]\n`],
])('%s is shown as text', (_, message) => {
  show(message);
  expect(find('.message-text').textContent).toBe(message);
});

test('a reply shows what it answers above its own text', () => {
  show(encodeChatReply(messageId, 'سلام', 'خوبی؟'), { replyAuthorLabel: 'سارا' });
  // `textContent` joins the author and the quoted text without a space.
  expect(find('.message-reply').textContent).toBe('ساراسلام');
  expect(find('.message-text').textContent).toBe('خوبی؟');
  show(encodeChatReply(messageId, '', 'خوبی؟'));
  // With neither an author nor a quoted text, the fallback label is the single child, and no empty
  // line is drawn below it.
  expect([...find('.message-reply').children].map(({ textContent }) => textContent)).toEqual(['پاسخ']);
});
