import { useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';

type Members = ReadonlyMap<UserId, RoomPlayer>;

const noMembers: Members = new Map();

/** Members by user UUID, including those who have left, with their last known data. */
export function rememberMembers(known: Members, present: readonly RoomPlayer[]): Members {
  const members = new Map(known);
  for (const [id, member] of known) {
    members.set(id, { ...member, isConnected: true, disconnectedUntil: null, cancelRequested: false });
  }
  for (const member of present) members.set(member.userUuid, member);
  return members;
}

/** Needed because bots leave the room while the match's result is still shown, when the record has no match. */
export function useKnownMembers(room: RoomRecord | null): Members {
  const [known, setKnown] = useState<{ room: RoomRecord | null; members: Members }>({
    room: null,
    members: noMembers,
  });
  if (room === known.room) return known.members;
  const members = rememberMembers(known.members, [
    ...(room?.activeMatch?.leavers ?? []),
    ...(room?.players ?? []),
  ]);
  setKnown({ room, members });
  return members;
}
