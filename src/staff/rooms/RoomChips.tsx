/*
 * Renders the chips for a room's access, status and game, shared by the row and the details
 * dialog.
 */
import { closedRoomBadge, roomAccessBadge, roomStatusLabel } from '#rooms/games/vipRoomTexts.ts';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { StaffChip } from '../lists/StaffChip.tsx';

interface RoomChipsProps {
  room: AdminRoomRecord;
  /** Also says that nobody can enter, which the status implies. */
  isComplete?: boolean;
}

export function RoomChips({ room, isComplete = false }: RoomChipsProps) {
  // Compared by identity below, so a copy of the closed badge with the same label would not be
  // left out. A status other than waiting or in game turns grey.
  const access = roomAccessBadge(room);
  return (
    <>
      {(isComplete || access !== closedRoomBadge) && (
        <StaffChip text={access.label} className={access.color} />
      )}
      <StaffChip
        text={roomStatusLabel(room.status)}
        tone={room.status === 'waiting' ? 'green' : room.status === 'in_game' ? 'amber' : 'grey'}
      />
      <StaffChip text={room.gameName} tone="grey" />
    </>
  );
}
