/*
 * Shows one room as a wide button with its owner, name, status and seats. The rules on who may
 * enter come from `roomRows.ts` and change only the look here. A closed room can still be tapped,
 * which lets the parent explain why it is closed; `disabled` alone blocks the tap.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { RoomListItem } from '#rules/records/room.ts';
import { sinkWhilePressed } from '#ui/buttons/press.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { CardPanel } from '#ui/panels/CardPanel.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { canEnter, isInvitationOnly, roomStatusChip } from './roomRows.ts';

interface RoomRowProps {
  room: RoomListItem;
  /** True while the user is entering a room. */
  disabled: boolean;
  /**
   * Called for closed rooms too, so the parent must check `canEnter` before it joins.
   */
  onPress: () => void;
}

export function RoomRow({ room, disabled, onPress }: RoomRowProps) {
  // Sets `aria-disabled` and the darker look, not the button's `disabled`, which would swallow the
  // tap.
  const isOpen = canEnter(room);
  const chip = roomStatusChip(room);
  // Numbers start at 1, so `seat <= currentPlayerCount` marks the right amount: with 4 seats and 2
  // players, seats 1 and 2 are taken. A negative limit gives no seats.
  const seats = Array.from({ length: Math.max(0, room.maxPlayers) }, (_, index) => index + 1);
  return (
    <button
      type="button"
      aria-disabled={!isOpen}
      disabled={disabled}
      className={joinClasses(
        'press block w-full text-ink',
        !isOpen && 'cursor-not-allowed! brightness-70 saturate-70',
      )}
      onPointerDown={sinkWhilePressed}
      onClick={onPress}
    >
      <CardPanel width="100%" height={88}>
        <span className="flex flex-1 items-center gap-3 px-3">
          <UserAvatar
            avatarUrl={room.ownerAvatarUrl}
            userId={room.ownerId}
            alt={room.ownerUserId}
            interactive={false}
          />
          <span className="flex min-w-0 flex-1 flex-col gap-1.5">
            <span className="flex items-center gap-1.5">
              {isInvitationOnly(room) && <SpriteIcon name="lock" size={20} alt="خصوصی" />}
              <span
                dir="auto"
                className="min-w-0 flex-1 truncate text-right text-lg leading-7 font-extrabold"
              >
                {room.name}
              </span>
              <span
                className={`shrink-0 rounded-full px-2.5 py-0.5 text-xs font-extrabold text-white ${chip.color}`}
              >
                {chip.label}
              </span>
            </span>
            <span dir="ltr" className="flex justify-end gap-0.5">
              {seats.map((seat) => (
                <SeatIcon key={seat} isTaken={seat <= room.currentPlayerCount} />
              ))}
            </span>
          </span>
        </span>
      </CardPanel>
    </button>
  );
}

/**
 * The alt text tells the two states apart for users who cannot see the icons.
 */
function SeatIcon({ isTaken }: { isTaken: boolean }) {
  return isTaken ? (
    <SpriteIcon name="member-active" size={20} alt="بازیکن حاضر" />
  ) : (
    <SpriteIcon name="member" size={20} alt="ظرفیت خالی" className="opacity-45" />
  );
}
