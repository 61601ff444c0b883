/*
 * Answers from the store whether a user is in a room and in which one, keeping no state of its own
 * that could fall out of step with the rooms.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { RoomMembership } from '#rules/records/room.ts';
import type { Store } from '../store.ts';
import { roomStatus } from './records.ts';

/** Finds the room that a user is in, by UUID. */
export const createMemberships = (store: Store) => ({
  has: (userId: UserId) => store.rooms.count('member', userId) > 0,
  get(userId: UserId): RoomMembership | null {
    const room = store.rooms.first('member', userId);
    return room ? { roomId: room.id, gameId: room.gameId, roomStatus: roomStatus(room) } : null;
  },
});

export type Memberships = ReturnType<typeof createMemberships>;
