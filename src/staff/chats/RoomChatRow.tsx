/*
 * Draws one room of the chat list as a single large button: chips for status, game and message
 * count, then the room's name, then players and last activity. Rows have a fixed height that is
 * exported for the list, so the text lines are cut off instead of wrapping.
 */
import { roomStatusLabel } from '#rooms/games/vipRoomTexts.ts';
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';
import { formatNumber } from '#ui/text/format.ts';
import { StaffChip } from '../lists/StaffChip.tsx';
import { formatChatTime } from './chatTimes.ts';
import { roomNameLine } from './roomNames.ts';

/** In pixels. */
export const roomChatRowHeight = 78;

/**
 * Looked up by room status; a status without an entry here would leave its chip without a tone.
 */
const statusTones = { waiting: 'green', in_game: 'amber', finished: 'grey' } as const;

/**
 * Fills the height the list gives it. The player count is isolated left to right, so 2/4 is not
 * turned around in the Persian line. Without a last message time that part is dropped.
 */
export function RoomChatRow({ room, onClick }: { room: RoomChatSummary; onClick: () => void }) {
  const { currentPlayerCount, gameName, lastMessageAt, maxPlayers, messageCount, roomDeleted, status } = room;
  return (
    <button
      type="button"
      className="flex h-full w-full items-center gap-2 px-3 text-start active:bg-ink/5"
      onClick={onClick}
    >
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1">
          <StaffChip text={roomStatusLabel(status)} tone={statusTones[status]} />
          <StaffChip text={gameName} tone="blue" />
          <StaffChip text={`${formatNumber(messageCount)} پیام`} tone="violet" />
          {roomDeleted && <StaffChip text="حذف‌شده" tone="rose" />}
        </span>
        <span className="mt-0.5 block truncate text-[15px] font-bold">
          <bdi>{roomNameLine(room)}</bdi>
        </span>
        <span className="block truncate text-xs font-bold text-ink/70">
          <bdi dir="ltr">
            {currentPlayerCount}/{maxPlayers}
          </bdi>{' '}
          بازیکن{lastMessageAt && ` · آخرین پیام ${formatChatTime(lastMessageAt)}`}
        </span>
      </span>
      <span aria-hidden="true" className="text-2xl text-ink/40">
        ‹
      </span>
    </button>
  );
}
