/*
 * Checks which room requestRoom returns, depending on whether the store changes during the
 * request.
 */
import { expect, it, vi } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { getRoom } from '#core/rest/rooms.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { requestRoom } from './requestRoom.ts';

vi.mock('#core/rest/rooms.ts', () => ({ getRoom: vi.fn() }));

const roomOf = (name: string) => ({ id: 'R', name }) as RoomRecord;

it.each([
  ['nothing', null, 'answer'],
  ['a newer room', roomOf('told'), 'told'],
])('while the channel tells %s', async (_, told, expected) => {
  // The store already holds a room, so the first row also proves that an unchanged one loses to
  // the answer.
  const store = createStore<{ room: RoomRecord | null }>()(() => ({ room: roomOf('before') }));
  // Setting the store inside the mocked call imitates a message that arrives before the response.
  vi.mocked(getRoom).mockImplementation(async () => {
    if (told) store.setState({ room: told });
    return roomOf('answer');
  });
  expect(await requestRoom({ roomId: 'R', token: 'T', store })).toMatchObject({ name: expected });
});
