import { useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';

type Members = ReadonlyMap<UserId, RoomPlayer>;

const noMembers: Members = new Map();

/** Who has left during a match is away without a time until which he may return. */
const asLeaver = { isConnected: false, disconnectedUntil: null };
const isLeaver = ({ disconnectedUntil, isConnected }: RoomPlayer) =>
  !isConnected && disconnectedUntil === null;

/** Who goes after the match is shown without the troubles that he had in it. */
const untroubled = { isConnected: true, disconnectedUntil: null, cancelRequested: false };

/** Members by user UUID, including those who have left, with their last known data. */
export function rememberMembers(
  known: Members,
  room: Pick<RoomRecord, 'activeMatch' | 'players'> | null,
): Members {
  const members = new Map<UserId, RoomPlayer>();
  for (const [id, member] of known) members.set(id, isLeaver(member) ? member : { ...member, ...untroubled });
  for (const leaver of room?.activeMatch?.leavers ?? []) {
    members.set(leaver.userUuid, { ...leaver, ...asLeaver });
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
