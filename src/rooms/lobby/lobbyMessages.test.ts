// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { leaveWithoutSubscription, setReady, startGame, updateRoomSettings } from './lobbyCommands.ts';
import { followLobby } from './lobbyMessages.ts';
import { createLobbyStore, type LobbyPage } from './lobbyPage.ts';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this object. The tests
 * play the server by calling the stored listeners directly.
 */
const socket = vi.hoisted(() => ({
  listeners: new Map<string, (message: object) => void>(),
  connected: true,
  // Keeps one listener per event: a second registration would replace the first.
  on: (event: string, listener: (message: object) => void) => socket.listeners.set(event, listener),
  // Removes by event name alone, whichever listener is passed.
  off: (event: string) => socket.listeners.delete(event),
  emit: vi.fn(),
  emitWithAck: vi.fn(async () => ({ ok: true })),
}));
vi.mock('#core/channel.ts', () => ({ getSocket: () => socket }));

/**
 * The single player is 'me' and the owner is 'you', so a page opened as 'visitor' is outside the
 * room. The active match carries no state, so showing the room does not set an active game.
 */
const room = (status: RoomRecord['status']): RoomRecord => ({
  id: 'R',
  gameId: 'G',
  name: 'اتاق',
  game: { slug: 'chess', name: 'Chess' },
  status,
  ownerId: 'you',
  minPlayers: 2,
  maxPlayers: 2,
  canStart: false,
  isLocked: false,
  settings: {},
  activeMatch: status === 'in_game' ? { matchId: 'M', gameSlug: 'chess', leavers: [] } : null,
  players: [
    {
      id: 'seat',
      userUuid: 'me',
      userId: '1',
      fullName: null,
      avatarUrl: null,
      isBot: false,
      hasActiveSubscription: false,
      gameScore: 0,
      isReady: true,
      isConnected: true,
      disconnectedUntil: null,
      seatIndex: 0,
      cancelRequested: false,
    },
  ],
});

/**
 * Starts following at once. As the fake socket counts as connected, the join is already out when
 * this returns, and the first room state a test delivers is taken as its answer.
 */
const open = (own: Partial<LobbyPage> = {}) => {
  const page: LobbyPage = {
    roomId: 'R',
    token: 'T',
    userId: 'me',
    knownRoom: null,
    store: createLobbyStore(null),
    rememberMembership: vi.fn(),
    returnToRoomList: vi.fn(),
    // By default the user counts as a former member; tests about visitors override this where it
    // matters.
    wasRoomMember: () => true,
    goTo: vi.fn(),
    refreshResults: vi.fn(),
    ...own,
  };
  return { page, stop: followLobby(page) };
};

// Only the first state after the join may lead to the match. In the second case 'waiting' uses up
// that answer, so the later 'in_game' causes no visit, as the start message will do it.
it.each([
  ['follows a match that started while the page was joining', ['in_game'], 1],
  ['waits for the start message once it has joined', ['waiting', 'in_game'], 0],
] as const)('%s', (_, statuses, visits) => {
  const { page, stop } = open();
  for (const status of statuses) socket.listeners.get(socketEvents.roomState)?.(room(status));
  expect(page.goTo).toHaveBeenCalledTimes(visits);
  stop();
});

// The refusal's text is not one of those that dismiss a member, so being in the room's player list
// makes the difference. The visitor's path uses gameId 'G' from the stored room.
it.each([
  ['a member stays after a refused command', 'me', {}, []],
  ['a visitor who may not enter goes back', 'visitor', {}, ['/games/G/rooms']],
  ['a visitor without a subscription is asked first', 'visitor', { code: 'SUBSCRIPTION_NEEDED' }, []],
])('%s', (_, userId, code, paths) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { page, stop } = open({ userId, store: createLobbyStore(room('waiting')) });
  socket.listeners.get(socketEvents.roomError)?.({ roomId: 'R', message: 'ممکن نیست', ...code });
  expect(vi.mocked(page.goTo).mock.calls.map(([path]) => path)).toEqual(paths);
  expect(page.store.getState().isSubscriptionNeeded).toBe('code' in code);
  stop();
});

it.each([
  ['a member who was away is told why his room is gone', true, {}, 'مدتی آنلاین نبودید و از اتاق خارج شدید.'],
  ['the reason of the server comes first', true, { closingNotice: 'بسته شد' }, undefined],
  ['a visitor was never in it', false, {}, undefined],
])('%s', (_, wasMember, reason, notice) => {
  const { page, stop } = open({ wasRoomMember: () => wasMember });
  const refusal = { roomId: 'R', code: 'ROOM_NOT_FOUND', message: 'Room not found' };
  socket.listeners.get(socketEvents.roomError)?.({ ...refusal, ...reason });
  // The first argument is undefined because the store never received a room to take a gameId from.
  // With a closing notice the server's text is shown as a toast, so no second notice is passed.
  expect(page.returnToRoomList).toHaveBeenCalledExactlyOnceWith(undefined, notice);
  stop();
});

it.each([
  ['a member who buys no subscription gives up his seat', 'me', 1],
  ['a visitor who buys none has no seat', 'visitor', 0],
])('%s', (_, userId, leaves) => {
  const { page, stop } = open({ userId, store: createLobbyStore(room('waiting')) });
  // Drops earlier calls, so that the count covers just the leave.
  socket.emitWithAck.mockClear();
  leaveWithoutSubscription(page);
  expect(page.goTo).toHaveBeenCalledExactlyOnceWith('/games/list');
  expect(socket.emitWithAck).toHaveBeenCalledTimes(leaves);
  stop();
});

it('sends once more what the lost connection has swallowed, of each kind the latest, but not much later', async () => {
  // Only Date is faked: promises must still settle normally, while the test moves the clock by
  // hand.
  vi.useFakeTimers({ toFake: ['Date'] });
  const { page, stop } = open({ store: createLobbyStore(room('waiting')) });
  // Each send fails as if the connection had dropped, so the decisions remain unanswered and can
  // be repeated.
  socket.emitWithAck.mockClear().mockRejectedValue(new Error('socket has been disconnected'));
  setReady(page, true);
  updateRoomSettings(page, { name: 'میز', settings: {} });
  setReady(page, false);
  // Lets the pending rejections settle, then connects again and delivers a room state. That state
  // answers the new join, which is what triggers the repeat.
  const reconnect = async () => {
    await Promise.resolve();
    socket.emitWithAck.mockClear();
    socket.listeners.get('connect')?.({});
    socket.listeners.get(socketEvents.roomState)?.(room('waiting'));
    return socket.emitWithAck.mock.calls.map(([event]: unknown[]) => event);
  };
  // The first setReady is replaced by the second, and readiness still goes out before the
  // settings.
  expect(await reconnect()).toEqual(['room:unready', 'room:update-settings']);
  // After a minute the readiness is too old to repeat, while settings are sent with an endless
  // lifetime. This time the server accepts them, so the next reconnection repeats nothing.
  vi.setSystemTime(Date.now() + 60_000);
  socket.emitWithAck.mockResolvedValue({ ok: true });
  expect(await reconnect()).toEqual(['room:update-settings']);
  expect(await reconnect()).toEqual([]);
  stop();
  vi.useRealTimers();
});

it('starts once, though the room changes before the answer; after a refusal it can be tried again', async () => {
  const startable = { ...room('waiting'), ownerId: 'me', canStart: true };
  const { page, stop } = open();
  const showRoom = () => socket.listeners.get(socketEvents.roomState)?.(startable);
  showRoom();
  // Holds the resolver of the latest send, so the test chooses when the server answers.
  let answer = (_: { ok: boolean }) => {};
  socket.emitWithAck.mockClear().mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  await startGame(page);
  // A new room state during the pending start must not reset isStarting, or the next call would
  // send a second request.
  showRoom();
  await startGame(page);
  expect(socket.emitWithAck).toHaveBeenCalledTimes(1);
  answer({ ok: true });
  // Gives the code that waits for the answer a turn to run before the next attempt.
  await Promise.resolve();
  await startGame(page);
  expect(socket.emitWithAck).toHaveBeenCalledTimes(2);
  stop();
});
