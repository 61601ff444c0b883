// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { followLobby } from './lobbyMessages.ts';
import { createLobbyStore } from './lobbyPage.ts';

const socket = vi.hoisted(() => ({
  listeners: new Map<string, (message: object) => void>(),
  connected: true,
  on: (event: string, listener: (message: object) => void) => socket.listeners.set(event, listener),
  off: (event: string) => socket.listeners.delete(event),
  emit: () => {},
}));
vi.mock('#core/channel.ts', () => ({ getSocket: () => socket }));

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
  activeMatch: status === 'in_game' ? { matchId: 'M', gameSlug: 'chess' } : null,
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

it.each([
  ['follows a match that started while the page was joining', ['in_game'], 1],
  ['waits for the start message once it has joined', ['waiting', 'in_game'], 0],
] as const)('%s', (_, statuses, visits) => {
  const goTo = vi.fn();
  const stop = followLobby({
    roomId: 'R',
    token: 'T',
    userId: 'me',
    knownRoom: null,
    store: createLobbyStore(null),
    rememberMembership: vi.fn(),
    returnToRoomList: vi.fn(),
    wasRoomMember: () => true,
    goTo,
    refreshResults: vi.fn(),
  });
  for (const status of statuses) socket.listeners.get(socketEvents.roomState)?.(room(status));
  expect(goTo).toHaveBeenCalledTimes(visits);
  stop();
});
