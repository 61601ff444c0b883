/*
 * Shows in little space who is in a room. Players after the third are dropped without a count, and
 * an empty room gets a dash instead of avatars.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { ListedRoomPlayer } from '#rules/records/staffRooms.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { BotBadge } from './BotBadge.tsx';

interface PlayerStackProps {
  players: readonly ListedRoomPlayer[];
  className?: string;
}

/** The first three players of a room, each a little over the next. */
export function PlayerStack({ players, className }: PlayerStackProps) {
  // Indexes 0, 1 and 2 get z-index 3, 2 and 1, so an earlier avatar covers the edge of the next.
  // `isolate` keeps these values from competing with elements outside the stack.
  return (
    <span className={joinClasses('isolate flex shrink-0', className)}>
      {players.slice(0, 3).map((player, index) => (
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
      {players.length === 0 && (
        <span className="grid size-11 place-items-center rounded-xl bg-ink/10 font-bold text-ink/70">—</span>
      )}
    </span>
  );
}
