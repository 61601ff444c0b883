/*
 * Shows one room of the VIP list with its players, badges, seat count and join button. The row has
 * no state of its own: the parent gives the same `joiningId` to its rows, so one join disables
 * their buttons while only the chosen room shows dots.
 */
import type { VipRoomItem } from '#rules/records/staffRooms.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { formatFaTime } from '#ui/text/dates.ts';
import { PlayerStack } from './PlayerStack.tsx';
import { closedRoomBadge, roomAccessBadge, roomStatusLabel } from './vipRoomTexts.ts';

/**
 * A status without an entry gets the neutral colour where the chip is drawn.
 */
const statusColors: Partial<Record<string, string>> = {
  waiting: 'bg-[#d9f5d2] text-[#23701a]',
  in_game: 'bg-[#fdeec0] text-[#92600a]',
};

interface VipRoomRowProps {
  room: VipRoomItem;
  /** Id of the room that the user is entering; null otherwise. */
  joiningId: string | null;
  /**
   * Receives no room id, so the parent must bind the room itself.
   */
  onJoin: () => void;
}

export function VipRoomRow({ room, joiningId, onJoin }: VipRoomRowProps) {
  // Compared below by identity: `roomAccessBadge` returns the `closedRoomBadge` object itself, and
  // a copy with equal text would make the chip appear.
  const access = roomAccessBadge(room);
  return (
    <li className="rounded-2xl bg-white/70 p-2.5">
      <div className="flex items-center gap-2">
        <PlayerStack players={room.players} />
        <span className="flex min-w-0 flex-1 flex-wrap gap-1">
          {access !== closedRoomBadge && <Chip text={access.label} color={access.color} />}
          <Chip
            text={roomStatusLabel(room.status)}
            color={statusColors[room.status] ?? 'bg-ink/10 text-ink'}
          />
          <Chip text={room.gameName} color="bg-ink/10 text-ink" />
        </span>
      </div>
      <div className="mt-2 flex items-center justify-between gap-2">
        <span dir="ltr" className="text-sm font-bold text-ink/70">
          {room.currentPlayerCount}/{room.maxPlayers} · {formatFaTime(room.createdAt)}
        </span>
        <Button3D
          text={joiningId === room.id ? '...' : 'ورود به اتاق'}
          color="green"
          height="36px"
          width={108}
          textClassName="text-sm whitespace-nowrap"
          disabled={joiningId !== null}
          onClick={onJoin}
        />
      </div>
    </li>
  );
}

/**
 * `dir="auto"` takes the direction from the text, since a game's name may be Persian or Latin.
 */
function Chip({ text, color }: { text: string; color: string }) {
  return (
    <span dir="auto" className={`truncate rounded-full px-2 py-0.5 text-xs font-extrabold ${color}`}>
      {text}
    </span>
  );
}
