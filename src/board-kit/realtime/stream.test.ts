/*
 * Checks the snapshot listener and the input sender on a Socket.IO client that never connects. The
 * first test calls the registered listeners by hand in place of a server; the second spies on
 * `emit` and moves fake timers, so the messages and their numbers can be examined afterwards.
 */
import { io } from 'socket.io-client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { GameSnapshotMessage } from '#rules/records/realtime.ts';
import { listenToSnapshots, sendInputs } from './stream.ts';

const match = { matchId: 'match', roomId: 'room' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a board hears its own match only, and learns when the stream begins anew', () => {
  const socket = io({ autoConnect: false });
  const heard: string[] = [];
  const tell = (event: string, ...payload: GameSnapshotMessage[]) => {
    for (const listener of socket.listeners(event)) listener(...payload);
  };
  const snapshot: GameSnapshotMessage = {
    ...match,
    gameSlug: 'arena_3d',
    tick: 1,
    serverTime: 1,
    data: { players: [], endsAt: 0 },
  };
  const stop = listenToSnapshots(
    socket,
    { ...match, gameSlug: 'arena_3d' },
    { onStart: () => heard.push('start'), onSnapshot: ({ tick }) => heard.push(`tick ${tick}`) },
  );
  // Only the first of these three snapshots matches in both `matchId` and `roomId`, so a single
  // tick is heard.
  tell('game:snapshot', snapshot);
  tell('game:snapshot', { ...snapshot, matchId: 'another' });
  tell('game:snapshot', { ...snapshot, roomId: 'another' });
  tell('connect');
  // After this neither event may reach the board, which is why `heard` ends with the 'start' of
  // the reconnection.
  stop();
  tell('game:snapshot', snapshot);
  tell('connect');
  expect(heard).toEqual(['start', 'tick 1', 'start']);
});

test('inputs go out steadily with rising numbers, and none piles up while the line is down', () => {
  const socket = io({ autoConnect: false });
  const emit = vi.spyOn(socket, 'emit').mockReturnThis();
  const stick = { moveX: 1, moveY: 0, fire: false };
  let isReady = false;
  const stop = sendInputs(socket, match, 50, () => (isReady ? stick : null));
  isReady = true;
  vi.advanceTimersByTime(200);
  // Four intervals of 50 ms have passed with an input ready, but `connected` was still false.
  expect(emit).not.toHaveBeenCalled();
  socket.connected = true;
  vi.advanceTimersByTime(100);
  // The phone's clock is set back.
  vi.setSystemTime(0);
  vi.advanceTimersByTime(100);
  isReady = false;
  vi.advanceTimersByTime(100);
  isReady = true;
  stop();
  vi.advanceTimersByTime(100);
  const messages = emit.mock.calls.map(([, message]) => message);
  // Two intervals before the clock was set back and two after it; those with a null input or after
  // `stop` add nothing.
  expect(messages).toHaveLength(4);
  expect(messages[0]).toMatchObject({ ...match, ...stick, aimX: 0, aimY: 0 });
  const seqs = messages.map(({ seq }) => seq);
  // The set removes duplicates and the sort restores the order, so this holds only for strictly
  // rising numbers: 5, 5, 6 would be compared with 5, 6.
  expect(seqs).toEqual([...new Set(seqs)].sort((a, b) => a - b));
});
