/*
 * Tests the room chat against a fake socket, and the scroll handling against a plain object in
 * place of an element. Server events enter through `channel.receive`, pass the listeners that
 * `followRoomChat` has registered and end up in the store, where `summary` reads them. Requests go
 * the other way and are collected in `channel.sent`. Each test gets a new store, but the fake
 * socket is shared, so its record is emptied before every test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { RoomChatMessage } from '#rules/records/social.ts';
import { createListScroll } from '../messages/listScroll.ts';
import {
  createRoomChatStore,
  followRoomChat,
  loadOlderMessages,
  type RoomChat,
  sendDraft,
  startEdit,
} from './roomChat.ts';

/**
 * Hoisted because the mock below is moved above the imports and its factory needs this object. The
 * socket's functions name `channel` only when called, after it has been assigned.
 */
const channel = vi.hoisted(() => {
  const listeners = new Map<string, (message: unknown) => void>();
  return {
    sent: [] as [string, object][],
    /** Answers to the next requests, instead of a success. */
    answers: [] as (() => Promise<unknown>)[],
    // Adds the room id that the tests leave out; an event without a listener is ignored.
    receive: (event: string, message: object) => listeners.get(event)?.({ roomId: 'room', ...message }),
    socket: {
      emit: (event: string, message: object) => channel.sent.push([event, message]),
      emitWithAck: (event: string, message: object) => {
        channel.sent.push([event, message]);
        // Without a prepared answer the request succeeds. The value null is enough, as `deliver`
        // only looks at whether the promise is fulfilled.
        return channel.answers.shift()?.() ?? Promise.resolve(null);
      },
      // Holds one listener per event, so following the room again replaces the listener of the
      // previous test.
      on: (event: string, take: (message: unknown) => void) => listeners.set(event, take),
      off: (event: string) => listeners.delete(event),
    },
  };
});
vi.mock('#core/channel.ts', () => ({ getSocket: () => channel.socket }));

/**
 * Messages are one second apart in the order of their numbers, so comparing times equals comparing
 * numbers.
 */
const messageAt = (number: number, text = `پیام ${number}`): RoomChatMessage => ({
  id: `message-${number}`,
  roomId: 'room',
  userUuid: 'sara',
  userId: '1234',
  name: 'سارا',
  message: text,
  createdAt: new Date(1_800_000_000_000 + number * 1000).toISOString(),
});
/** Both ends included. */
const messagesFrom = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => messageAt(first + index));

let chat: RoomChat;
const receivePage = (first: number, last: number, hasMore: boolean) =>
  channel.receive('chat:history', { messages: messagesFrom(first, last), hasMore });
/**
 * Delivers the messages one by one as new ones, which leaves `hasMore` false until the limit is
 * passed.
 */
const hold = (first: number, last: number) => {
  for (const message of messagesFrom(first, last)) channel.receive('chat:new-message', message);
};
/** First and last held message, and whether the server has more. */
const summary = () => {
  const { hasMore, messages } = chat.store.getState().window;
  const numbers = messages.map(({ id }) => Number(id.replace('message-', '')));
  // True when no number is missing. With a gap `summary` returns all numbers instead, so a failed
  // test shows which messages are held.
  const isWhole = numbers.every((number, index) => index === 0 || number === numbers[index - 1]! + 1);
  return isWhole ? [numbers[0], numbers.at(-1), hasMore] : numbers;
};

beforeEach(() => {
  chat = { roomId: 'room', token: 'token', store: createRoomChatStore() };
  followRoomChat(chat, { onMessage: () => {}, onNewestPage: () => {} });
  // Drops the history request that following the room has just sent, so tests count only their
  // own.
  channel.sent.length = 0;
});

describe('the held messages', () => {
  it.each<[string, () => void, unknown[]]>([
    ['the newest page', () => receivePage(21, 40, true), [21, 40, true]],
    [
      'the newest page again, after an older one',
      () => {
        receivePage(21, 40, true);
        loadOlderMessages(chat);
        receivePage(11, 20, false);
        // Overlaps the held 11 to 40, so 11 to 22 stay in front of it. Their `hasMore`, false,
        // wins over the page's true, because it describes what lies before message 11.
        receivePage(23, 42, true);
      },
      [11, 42, false],
    ],
    [
      'more news than a page after a lost connection',
      () => {
        receivePage(1, 10, false);
        // Shares no message with 1 to 10; keeping those would hide the gap from 11 to 40.
        receivePage(41, 60, true);
      },
      [41, 60, true],
    ],
    [
      'a page without a message that was deleted meanwhile',
      () => {
        receivePage(1, 10, false);
        // Message 10 lies in the time of the page but is not in it, so it disappears.
        receivePage(1, 9, false);
      },
      [1, 9, false],
    ],
    [
      'an older page that does not fit',
      () => {
        // Makes 35 messages, below the limit of 40, so an older page may still be requested.
        hold(21, 55);
        chat.store.setState(({ window }) => ({ window: { ...window, hasMore: true } }));
        loadOlderMessages(chat);
        // Gives 55 messages, of which the last 40 stay: 16 to 55. As some were cut off, `hasMore`
        // becomes true although the page said false.
        receivePage(1, 20, false);
      },
      [16, 55, true],
    ],
    ['more messages than are kept', () => hold(1, 41), [2, 41, true]],
    [
      'a change of a message that was never loaded',
      () => {
        receivePage(21, 40, true);
        // Message 3 is older than the first held one, 21, and the server has more between them, so
        // the window stays as it is.
        channel.receive('chat:message-updated', messageAt(3));
      },
      [21, 40, true],
    ],
  ])('are whole with %s', (_what, happen, expected) => {
    happen();
    expect(summary()).toEqual(expected);
  });

  it('are followed by one request for older ones at a time, and by another after a refusal', () => {
    receivePage(21, 40, true);
    loadOlderMessages(chat);
    // Ignored, as the first request is still unanswered.
    loadOlderMessages(chat);
    const request = ['chat:history-request', { roomId: 'room', before: messageAt(21).createdAt, limit: 20 }];
    expect(channel.sent).toEqual([request]);
    // The error ends the loading state, without which the next call would do nothing.
    channel.receive('chat:error', { message: 'Invalid before cursor' });
    loadOlderMessages(chat);
    expect(channel.sent).toEqual([request, request]);
    // Fills the window to 40 messages, so the following call sends nothing even though the server
    // has more.
    receivePage(1, 20, true);
    loadOlderMessages(chat);
    expect(channel.sent).toHaveLength(2);
  });
});

it('keeps the typed text when the edited message changes, and closes the actions of a deleted one', () => {
  receivePage(1, 3, false);
  startEdit(chat, messageAt(2));
  // Set after `startEdit`, which replaces the text and clears the choice.
  chat.store.setState({ text: 'متن تازه', chosen: messageAt(3) });
  channel.receive('chat:message-updated', messageAt(2, 'از جای دیگر'));
  expect(chat.store.getState()).toMatchObject({ text: 'متن تازه', draft: null });
  channel.receive('chat:message-deleted', { id: 'message-3' });
  expect(chat.store.getState()).toMatchObject({ chosen: null, isDeleting: false });
  expect(summary()).toEqual([1, 2, false]);
});

it('sends what a lost connection has swallowed again, as the same message', async () => {
  // Two failures, then the default success: three attempts in all.
  channel.answers = [1, 2].map(() => () => Promise.reject(new Error('socket has been disconnected')));
  chat.store.setState({ text: 'سلام' });
  sendDraft(chat);
  await vi.waitFor(() => expect(channel.sent).toHaveLength(3));
  const [first, ...repeated] = channel.sent;
  expect(first).toMatchObject(['chat:send', { message: 'سلام', messageId: expect.any(String) }]);
  // The message id is created once before the repeated sending, so all attempts carry the same
  // one.
  expect(repeated).toEqual([first, first]);
});

describe('the scroll position', () => {
  // A plain object does not limit `scrollTop` as a real element would, so the end of the list
  // shows as the full `scrollHeight`.
  const box = { scrollTop: 0, scrollHeight: 1000, clientHeight: 400 };
  const loadOlder = vi.fn();
  let scroll: ReturnType<typeof createListScroll>;
  const scrollTo = (top: number) => {
    box.scrollTop = top;
    scroll.follow();
  };

  // The fake timers come before the list scroll, so that delays it sets run at once here. The
  // returned function is the teardown and restores real time.
  beforeEach(() => {
    vi.useFakeTimers();
    loadOlder.mockClear();
    Object.assign(box, { scrollTop: 0, scrollHeight: 1000, clientHeight: 400 });
    scroll = createListScroll(loadOlder);
    scroll.attach(box);
    scroll.keepPlace(20);
    vi.runAllTimers();
    return () => vi.useRealTimers();
  });

  // Loading starts at 80 pixels from the top and not yet at 81. In the last case 480 - 400 leaves
  // just 80 pixels to scroll, and nothing is loaded.
  it.each([
    ['an upward scroll to the top', 1000, [300, 80], 1],
    ['an upward scroll that ends before the top', 1000, [300, 81], 0],
    ['a downward scroll near the top', 1000, [0, 50], 1],
    ['a scroll in a list that nearly fits', 480, [60, 0], 0],
  ])('older messages after %s', (_what, scrollHeight, tops, calls) => {
    box.scrollHeight = scrollHeight;
    for (const top of tops) scrollTo(top);
    expect(loadOlder).toHaveBeenCalledTimes(calls);
  });

  it('stays at the same message when older ones come, outside the loading threshold', () => {
    scrollTo(70);
    box.scrollHeight = 1600;
    scroll.keepPlace(10);
    // The list grew by 600 pixels above the reader, so 70 becomes 670.
    expect(box.scrollTop).toBe(670);
    scrollTo(0);
    box.scrollHeight = 1605;
    scroll.keepPlace(9);
    // Growth of 5 pixels alone would give 5, inside the loading threshold; 81 is the first
    // position outside it.
    expect(box.scrollTop).toBe(81);
  });

  it('follows new messages and the keyboard at the end only, until the newest page comes', () => {
    box.scrollHeight = 1100;
    scroll.keepPlace(20);
    expect(box.scrollTop).toBe(1100);
    box.clientHeight = 100;
    // Set without `follow`, so it does not count as scrolling by the user, and the resize returns
    // to the end.
    box.scrollTop = 600;
    scroll.resize();
    expect(box.scrollTop).toBe(1100);
    // This one goes through `follow` and leaves the end: 500 + 100 visible pixels is short of
    // 1100. New messages and resizing then keep the position.
    scrollTo(500);
    box.scrollHeight = 1200;
    scroll.keepPlace(20);
    scroll.resize();
    expect(box.scrollTop).toBe(500);
    scroll.jumpToNewest();
    // The jump takes effect here, when the list is placed again, even though the user had scrolled
    // away.
    scroll.keepPlace(20);
    expect(box.scrollTop).toBe(1200);
  });
});
