/*
 * Shows a room's chips, player count, creation time and players in a dialog. The parent opens it
 * by passing a room and closes it by passing null. The outer component remembers the last room, so
 * the inner one always has a room to render.
 */
import { useState } from 'react';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { BotBadge } from '#rooms/games/BotBadge.tsx';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { formatListDateTime } from '../lists/listTimes.ts';
import { RoomChips } from './RoomChips.tsx';

interface RoomDetailsDialogProps {
  /** Null while the dialog is closed. */
  room: AdminRoomRecord | null;
  /**
   * Has to make the parent pass null, as the dialog closes in no other way.
   */
  onClose: () => void;
}

export function RoomDetailsDialog({ room, onClose }: RoomDetailsDialogProps) {
  // The closing dialog still shows its room.
  const [shown, setShown] = useState(room);
  // Setting state while rendering makes React render again at once, and the comparison stops that
  // from repeating. When the room goes from A to null, `shown` stays A; when B follows, it becomes
  // B before anything is painted.
  if (room && room !== shown) setShown(room);
  return (
    <AppDialog open={room !== null} onClose={onClose} title={shown?.name || 'جزئیات اتاق'}>
      {shown && <RoomDetails room={shown} />}
    </AppDialog>
  );
}

function RoomDetails({ room }: { room: AdminRoomRecord }) {
  // `isComplete` brings in the closed badge that the row leaves out. The avatars have an empty
  // `alt` because the name stands beside them, and the handle gets its own line only for players
  // with a full name.
  return (
    <>
      <p className="flex flex-wrap justify-center gap-1.5">
        <RoomChips room={room} isComplete />
      </p>
      <p className="mt-2 text-center text-sm font-bold text-ink/70">
        <bdi dir="ltr">
          {room.currentPlayerCount}/{room.maxPlayers}
        </bdi>{' '}
        نفر · {formatListDateTime(room.createdAt)}
      </p>
      <h3 className="mt-4 mb-1.5 font-extrabold">بازیکنان</h3>
      {room.players.length === 0 && <p className="text-sm text-ink/70">بازیکنی در اتاق نیست</p>}
      <ul className="divide-y divide-ink/10">
        {room.players.map((player) => (
          <li key={player.userUuid} className="flex items-center gap-3 py-1.5">
            <span className="relative shrink-0">
              <UserAvatar size="sm" avatarUrl={player.avatarUrl} userId={player.userUuid} alt="" />
              {player.isBot && <BotBadge />}
            </span>
            <span className="min-w-0">
              <span className="block truncate font-bold">
                <bdi>{displayNameOf(player)}</bdi>
              </span>
              {player.fullName && (
                <span className="block text-xs text-ink/70">
                  <bdi dir="ltr">@{player.userId}</bdi>
                </span>
              )}
            </span>
          </li>
        ))}
      </ul>
    </>
  );
}
