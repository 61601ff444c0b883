/*
 * Shows a room's players as a wrapping row of badges, with their speech bubbles, voice marks and,
 * for the owner of a waiting room, a menu of commands. The number of seats picks an entry from two
 * parallel tables of classes, one for seat widths and one for bubble widths. Their entries must
 * stay in step, because the same index reads both. Menu items send their command through
 * commandMember, and the seats change when a new room record arrives as a prop.
 */
import { PlayerSeatBadge } from '#board-kit/seats/PlayerSeatBadge.tsx';
import { useVoiceMarks } from '#core/voice/useVoiceMarks.ts';
import { findGame } from '#features/game/games.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';
import type { DropdownMenuItem } from '#ui/dialogs/DropdownMenu.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { commandMember, type MemberCommand } from './lobbyCommands.ts';
import type { LobbyPage } from './lobbyPage.ts';

interface LobbySeatsProps {
  page: LobbyPage;
  room: RoomRecord;
  /** Latest chat message by user UUID. */
  floatingMessages: ReadonlyMap<UserId, string>;
}

/** Seats spread over the lobby's width, so that neighbours' speech bubbles have space. By number of columns. */
const seatClasses = ['w-[180px]', 'w-1/2 max-w-[180px]', 'w-1/3', 'w-1/4'];
/** As wide as a seat, so that bubbles do not cover each other. */
const bubbleClasses = [
  'max-w-[180px]',
  'max-w-[min(176px,calc(50vw-8px))]',
  'max-w-[calc(min(34rem,100vw)/3-7px)]',
  'max-w-[calc(min(34rem,100vw)/4-6px)]',
];

/** Seats of all members; a tap by the owner opens a menu. */
export function LobbySeats({ page, room, floatingMessages }: LobbySeatsProps) {
  const { players, maxPlayers, ownerId, status } = room;
  const game = findGame(room.game.slug);
  const voiceMarksOf = useVoiceMarks();
  // A lone player in a waiting room with space for more gets a placeholder seat beside him.
  const isSearching = status === 'waiting' && players.length === 1 && maxPlayers > 1;
  // An index into the class tables, from the seats shown including the placeholder. One player
  // with a placeholder gives min(1 + 1, 4) - 1 = 1, the half-width seat. Six players give min(6,
  // 4) - 1 = 3, so the quarter-width seats wrap into a second row.
  const place = Math.min(players.length + Number(isSearching), seatClasses.length) - 1;
  const seatClass = joinClasses('flex justify-center', seatClasses[place]);
  // A single bubble has no other bubble to collide with and gets the widest class. From two on,
  // bubbles keep to the width of their column: with three players and two messages, place is 2 and
  // so is the index.
  const bubbleClass = bubbleClasses[floatingMessages.size > 1 ? place : 0];
  return (
    /* The gap above each seat has room for its speech bubble. */
    <ul className="flex flex-wrap justify-center gap-y-7 px-1 pt-8 pb-4">
      {players.map((member) => (
        <li key={member.id} className={seatClass}>
          <PlayerSeatBadge
            userUuid={member.userUuid}
            userId={member.userId}
            fullName={member.fullName}
            avatarUrl={member.avatarUrl}
            isBot={member.isBot}
            hasSubscription={member.hasActiveSubscription}
            gameScore={member.gameScore}
            isSelf={member.userUuid === page.userId}
            isOwner={member.userUuid === ownerId}
            isReady={member.isReady}
            isConnected={member.isConnected}
            disconnectedUntil={member.disconnectedUntil ?? undefined}
            floatingMessage={floatingMessages.get(member.userUuid)}
            lowBubbleClass={bubbleClass}
            nameClassName={game?.nameClass?.(room, member)}
            {...voiceMarksOf(member.userUuid)}
            ownerMenuItems={ownerMenuItems(page, room, member)}
          />
        </li>
      ))}
      {isSearching && (
        <li aria-hidden="true" className={seatClass}>
          <RoomSearchingPlaceholder />
        </li>
      )}
    </ul>
  );
}

/**
 * Builds the menu for one seat. On his own seat the owner gets at most the team change; a bot can
 * also be removed, and another person can also be made owner.
 */
function ownerMenuItems(
  page: LobbyPage,
  room: RoomRecord,
  { isBot, userUuid }: RoomPlayer,
): DropdownMenuItem[] {
  // An empty list for everyone but the owner, and for the owner too once the room is no longer
  // waiting.
  if (room.ownerId !== page.userId || room.status !== 'waiting') return [];
  // Binds the command to this seat's user, so the click needs no further lookup.
  const item = (label: string, command: MemberCommand): DropdownMenuItem => ({
    label,
    onClick: () => commandMember(page, command, userUuid),
  });
  return [
    ...(findGame(room.game.slug)?.hasTeams ? [item('تغییر تیم', 'roomChangeTeam')] : []),
    ...(userUuid === page.userId
      ? []
      : [
          { ...item('ترک اتاق', 'roomKick'), variant: 'danger' as const },
          ...(isBot ? [] : [item('تبدیل به owner بازی', 'roomTransferOwnership')]),
        ]),
  ];
}

/**
 * Stands in for the missing second player. Its list item is hidden from screen readers, as it is
 * no real member.
 */
function RoomSearchingPlaceholder() {
  return (
    <span className="flex flex-col items-center gap-1.5 opacity-75">
      <UserAvatar size="md" alt="در حال یافتن بازیکن" isLoading interactive={false} />
      <span className="rounded-full bg-night/80 px-2.5 py-0.5 text-xs font-bold">در حال یافتن...</span>
    </span>
  );
}
