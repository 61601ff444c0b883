/*
 * Renders one room as a row with its players, chips, creation time and a menu. It keeps no state
 * and sends no request; both menu items only call back to the owner.
 */
import { PlayerStack } from '#rooms/games/PlayerStack.tsx';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { timeOrDashes } from '../lists/listTimes.ts';
import { RowMenu } from '../lists/RowMenu.tsx';
import { RoomChips } from './RoomChips.tsx';

interface AdminRoomRowProps {
  room: AdminRoomRecord;
  /**
   * Changes just the label of the delete item.
   */
  isDeleting: boolean;
  onDetails: () => void;
  /**
   * Called right at the click, so any question beforehand is up to the owner.
   */
  onDelete: () => void;
}

export function AdminRoomRow({ room, isDeleting, onDetails, onDelete }: AdminRoomRowProps) {
  // Fills the height of its container, which has to set one.
  return (
    <article className="flex h-full items-center gap-2 px-2">
      <PlayerStack players={room.players} className="w-25" />
      <span className="min-w-0 flex-1">
        <span className="flex gap-1">
          <RoomChips room={room} />
        </span>
        <span className="mt-1 block text-xs font-bold text-ink/70">{timeOrDashes(room.createdAt)}</span>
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
