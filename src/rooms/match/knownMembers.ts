import { useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';

type Members = ReadonlyMap<UserId, RoomPlayer>;

const noMembers: Members = new Map();

/**
 * Members by user UUID, including those who have left, with their last known data. Who left during the match counts as
 * disconnected without an end, who went after it does not.
 */
export function rememberMembers(
  known: Members,
  room: Pick<RoomRecord, 'activeMatch' | 'players'> | null,
): Members {
  const members = new Map<UserId, RoomPlayer>();
  for (const [id, member] of known) {
    const hasLeft = !member.isConnected && member.disconnectedUntil === null;
    members.set(id, { ...member, isConnected: !hasLeft, disconnectedUntil: null, cancelRequested: false });
  }
  for (const leaver of room?.activeMatch?.leavers ?? []) {
    members.set(leaver.userUuid, { ...leaver, isConnected: false, disconnectedUntil: null });
  }
  for (const member of room?.players ?? []) members.set(member.userUuid, member);
  return members;
}

/** Needed because bots leave the room while the match's result is still shown, when the record has no match. */
export function useKnownMembers(room: RoomRecord | null): Members {
  const [known, setKnown] = useState<{ room: RoomRecord | null; members: Members }>({
    room: null,
    members: noMembers,
  });
  if (room === known.room) return known.members;
  const members = rememberMembers(known.members, room);
  setKnown({ room, members });
  return members;
}
