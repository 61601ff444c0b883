/*
 * Shows how the room's last match ended: a title for the viewer, the team points if there are any,
 * and one ranked row per player. Almost everything is derived on each render from the
 * finished-match message; the only state is a copy of the room's players and owner, taken once per
 * match. The message's players are completed from that copy, then ranked, and standingOf decides
 * the title as well as each row's colour and avatar. A result with an empty score map counts as
 * cancelled, which hides the points and shows a notice instead.
 */
import { useState } from 'react';
import { UserAvatar, type UserAvatarProps } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { FinishedMatchPlayer, GameFinishedMessage } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { shineUrl } from '#shop/reveal/shine.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { CountedPoints } from './CountedPoints.tsx';
import {
  isCancelled,
  isScoreDoubled,
  mergeResultPlayers,
  rankPlayers,
  type Standing,
  standingOf,
} from './resultPlayers.ts';

interface MatchResultDialogProps {
  open: boolean;
  room: RoomRecord;
  result: GameFinishedMessage;
  currentUserId: UserId;
  onClose: () => void;
}

/**
 * Chosen by the viewer's own standing. 'none' is for a viewer who is in neither the winners nor
 * the losers, so its title is neutral.
 */
const titles: Record<Standing, { text: string; color: string }> = {
  won: { text: 'شما بردید', color: 'text-[#2c8a1f]' },
  lost: { text: 'شما باختید', color: 'text-ember' },
  draw: { text: 'مساوی شد', color: 'text-[#1a6fb8]' },
  none: { text: 'نتیجه بازی', color: 'text-ink' },
};
/**
 * Chosen by the standing of the row's player, not the viewer's, so a lost match still has green
 * rows for its winners.
 */
const rowTones: Record<Standing, string> = {
  won: 'bg-[#d9f5d2]',
  lost: 'bg-[#ffdcd8]',
  draw: 'bg-[#d8ecff]',
  none: 'bg-white/75',
};

/** On a low screen the viewer's own row may lie below the visible ones. */
const scrollToRow = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'nearest' });

/** Winners have a golden ring; a single one is the largest. */
function avatarLook(match: GameFinishedMessage, userId: UserId): Pick<UserAvatarProps, 'size' | 'className'> {
  const { losers, winners } = match.result;
  const standing = standingOf(match, userId);
  // Losers shrink only when there are several. One winner against three losers gives one 'lg' and
  // three 'sm'; in a duel the single loser goes on to the next line and gets 'md'.
  if (standing === 'lost' && losers.length > 1) return { size: 'sm' };
  // Winners who share the victory have the standing 'draw', so they end here and get no ring.
  if (standing !== 'won') return { size: 'md' };
  const ring = 'rounded-[18px] ring-3 ring-gold';
  return winners.length > 1
    ? { size: 'md', className: ring }
    : { size: 'lg', className: joinClasses('size-18!', ring) };
}

/** Result of the room's last match. */
export function MatchResultDialog({ open, room, result, currentUserId, onClose }: MatchResultDialogProps) {
  // The message may lack an owner; the owner badge then goes to the one in the copied room data.
  const { matchId, ownerId } = result;
  // Players who leave the room later stay in the displayed result.
  const [present, setPresent] = useState({ matchId, players: room.players, ownerId: room.ownerId });
  // Setting state while rendering makes React render again at once, before the old players reach
  // the screen. The comparison is what ends this: after the update both ids are equal. Changes of
  // the room during the same match are ignored, so later arrivals do not appear either.
  if (present.matchId !== matchId) setPresent({ matchId, players: room.players, ownerId: room.ownerId });
  const scoreOf = ({ userUuid }: FinishedMatchPlayer) => result.result.score[userUuid] ?? 0;
  // Merging comes first because a message without players is replaced by the copied room members,
  // and those need ranking too.
  const players = rankPlayers(mergeResultPlayers(result.players, present.players), result.result);
  const standing = standingOf(result, currentUserId);
  const title = titles[standing];
  const hasNoResult = isCancelled(result.result);
  const { teamPoints } = result.result;

  // Only the viewer's row gets the scrolling ref. That function is a module constant, so React
  // calls it when the row mounts or unmounts and not on each render; an inline function would pull
  // the list back whenever the dialog renders again.
  return (
    <AppDialog
      open={open}
      onClose={onClose}
      isUnasked
      avatarType={standing === 'lost' || hasNoResult ? 6 : 2}
      title="نتیجه‌ی بازی"
      className="overflow-clip"
      halo={
        standing === 'won' && (
          <AssetImage
            src={shineUrl}
            draggable={false}
            className="absolute size-[min(150vw,44rem)] max-w-none animate-[spin_16s_linear_infinite]"
          />
        )
      }
    >
      {/* Stays in sight, in the panel's colour, while the rows scroll beneath it. */}
      <div className="sticky -top-3.5 z-1 -mx-3 -mt-3.5 bg-[#fff9ed] px-3 pt-3.5 pb-3 text-center [@media(height<44rem)]:pb-1">
        <h3 className={joinClasses('font-display text-[2.5rem] leading-12', title.color)}>{title.text}</h3>
        {teamPoints && (
          <p dir="ltr" className="font-display text-2xl">
            {teamPoints.join(':')}
          </p>
        )}
        {hasNoResult && <p className="font-bold">بازی لغو شد و امتیاز کسی تغییر نکرد.</p>}
      </div>
      <ol className="isolate flex flex-col gap-2 [@media(height<44rem)]:gap-1">
        {players.map((player) => (
          <li
            key={player.userUuid}
            ref={player.userUuid === currentUserId ? scrollToRow : undefined}
            className={joinClasses(
              'flex scroll-my-2 items-center gap-2.5 rounded-2xl p-1.5 pe-3 [@media(height<44rem)]:py-1',
              rowTones[standingOf(result, player.userUuid)],
            )}
          >
            <UserAvatar
              {...avatarLook(result, player.userUuid)}
              avatarUrl={player.avatarUrl}
              userId={player.userUuid}
              hasSubscription={player.hasActiveSubscription}
              alt={displayNameOf(player)}
            />
            <span className="flex min-w-0 flex-1 items-center gap-1 leading-5 font-extrabold">
              <bdi className="line-clamp-2 text-right wrap-anywhere">{displayNameOf(player)}</bdi>
              {player.userUuid === currentUserId && <span className="shrink-0">(شما)</span>}
              {player.userUuid === (ownerId ?? present.ownerId) && (
                <SpriteIcon name="owner" size={20} alt="Owner" />
              )}
            </span>
            {!hasNoResult && (
              <span
                dir="ltr"
                className="flex items-center gap-1.5 rounded-full bg-night px-3 py-0.5 font-display text-lg text-white"
              >
                {isScoreDoubled(result.result, player) && (
                  <span title="امتیاز ۲ برابر با اشتراک ویژه" className="text-sm text-[#ffc93c]">
                    2×
                  </span>
                )}
                <CountedPoints points={scoreOf(player)} />
              </span>
            )}
          </li>
        ))}
      </ol>
    </AppDialog>
  );
}
