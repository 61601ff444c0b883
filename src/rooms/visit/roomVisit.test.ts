// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setActiveGame } from '#core/match/activeGameStore.ts';
import { toastStore } from '#core/messages/toastStore.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { commandMember, setReady, startGame, updateRoomSettings } from '../lobby/lobbyCommands.ts';
import { createLobbyStore } from '../lobby/lobbyPage.ts';
import { toggleCancelVote } from '../match/matchCommands.ts';
import { createMatchPageStore } from '../match/matchPage.ts';
import { type RoomVisit, sendLeave } from './roomVisit.ts';

/**
 * vi.hoisted creates the socket before the mock factory below needs it, as vitest moves vi.mock
 * above the imports. All tests share this object, so each sets the connection flags it depends on.
 */
const socket = vi.hoisted(() => ({
  connected: true,
  sent: [] as string[],
  // Both ways of sending record the event's name in one list, so the tests need not know which one
  // a command uses.
  emit: (event: string) => socket.sent.push(event),
  /** Whether the connection, although it counts as open, has been lost. */
  isDead: false,
  // A dead connection rejects before anything is recorded, so `sent` holds only what got through.
  emitWithAck: async (event: string) => {
    if (socket.isDead) throw new Error('socket has been disconnected');
    socket.sent.push(event);
    return { ok: true };
  },
  connect: () => {},
  // Stores the listener as `connect`, so that a test calling socket.connect() plays the next
  // connection. Only the latest listener is kept.
  once: (_event: 'connect', listener: () => void) => {
    socket.connect = listener;
  },
}));
vi.mock('#core/channel.ts', () => ({ getSocket: () => socket }));

const visit = { roomId: 'R', token: 'T', userId: 'me', knownRoom: null } as RoomVisit;
const room = { id: 'R', game: { slug: 'model_viewer' }, canStart: true } as RoomRecord;
const lobby = { ...visit, store: createLobbyStore(room) };
const match = { ...visit, store: createMatchPageStore(visit) };
const state = { game: 'chess', status: 'playing', players: [] };
setActiveGame({ roomId: 'R', matchId: 'M', gameSlug: 'chess', state });

beforeEach(() => {
  socket.sent = [];
  toastStore.setState({ toasts: [] });
});

describe.each([true, false])('with a connection: %s', (connected) => {
  it.each<[event: string, act: () => unknown]>([
    ['room:ready', () => setReady(lobby, true)],
    ['room:unready', () => setReady(lobby, false)],
    ['room:kick', () => commandMember(lobby, 'roomKick', 'you')],
    ['room:update-settings', () => updateRoomSettings(lobby, { name: 'میز', settings: {} })],
    ['room:start-game', () => startGame(lobby)],
    ['game:cancel-request', () => toggleCancelVote(match)],
  ])('%s is sent at once or never', async (event, act) => {
    socket.connected = connected;
    // The lobby store outlives a case, so a flag left by an earlier one must not decide this one.
    lobby.store.setState({ isStarting: false });
    await act();
    // Without a connection nothing may be sent, and the user gets exactly one toast instead.
    expect(socket.sent).toEqual(connected ? [event] : []);
    expect(toastStore.getState().toasts).toHaveLength(connected ? 0 : 1);
    if (!connected) expect(lobby.store.getState().isStarting).toBe(false);
  });
});

describe.each([true, false])('a seat given up without a connection, which is known: %s', (isKnown) => {
  it.each([
    ['stays away', '/games', ['room:leave']],
    ['is back', '/rooms/R', []],
  ])('is lost if the user %s', async (_, path, sent) => {
    // A known loss makes sendLeave wait for the next connection at once. An unknown one leaves
    // `connected` true, so it tries to send, is rejected, and only then waits.
    Object.assign(socket, { connected: !isKnown, isDead: true });
    sendLeave(visit);
    // Lets the rejection reach its handler, which registers the connect listener. Without this
    // step, socket.connect() below would run before there is a listener for the unknown loss.
    await Promise.resolve();
    Object.assign(socket, { connected: true, isDead: false });
    // The listener looks at the path when the connection returns: '/rooms/R' keeps the seat,
    // '/games' gives it up.
    history.replaceState(null, '', path);
    socket.connect();
    expect(socket.sent).toEqual(sent);
  });
});
