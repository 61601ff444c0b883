import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { BotBadge } from '#rooms/games/BotBadge.tsx';
import type { AdminRoomRecord } from '#runtime/rules/records/staffRooms.ts';
import { timeOrDashes } from '../lists/listTimes.ts';
import { RowMenu } from '../lists/RowMenu.tsx';
import { RoomChips } from './RoomChips.tsx';

interface AdminRoomRowProps {
  room: AdminRoomRecord;
  isDeleting: boolean;
  onDetails: () => void;
  onDelete: () => void;
}

export function AdminRoomRow({ room, isDeleting, onDetails, onDelete }: AdminRoomRowProps) {
  return (
    <article className="flex h-full items-center gap-2 px-2">
      <span className="isolate flex w-25 shrink-0">
        {room.players.slice(0, 3).map((player, index) => (
          <span
            key={player.userUuid}
            className="relative -ms-4 first:ms-0"
            // Each bot badge overlaps the next avatar.
            style={{ zIndex: 3 - index }}
          >
            <UserAvatar
              size="sm"
              avatarUrl={player.avatarUrl}
              userId={player.userUuid}
              alt={displayNameOf(player)}
            />
            {player.isBot && <BotBadge />}
          </span>
        ))}
        {room.players.length === 0 && (
          <span className="grid size-11 place-items-center rounded-xl bg-ink/10 font-bold text-ink/60">
            —
          </span>
        )}
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex gap-1">
          <RoomChips room={room} />
        </span>
        <span className="mt-1 block text-xs font-bold text-ink/60">{timeOrDashes(room.createdAt)}</span>
      </span>
      <RowMenu
        label="منوی اتاق"
        items={[
          { label: 'دیدن جزئیات', onClick: onDetails },
          { label: isDeleting ? 'در حال حذف...' : 'حذف اتاق', onClick: onDelete, variant: 'danger' },
        ]}
      />
    </article>
  );
}
