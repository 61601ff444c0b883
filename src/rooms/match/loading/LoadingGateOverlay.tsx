/*
 * Covers the board while a match waits for its players, with the game's cover, each player's
 * readiness and a countdown to the gate's deadline. The gate comes from the parent: its server
 * time is recorded in the match clock, and its deadline drives a timer that rereads the remaining
 * seconds until they reach zero. The parent is then told through onDeadlineReached; the overlay
 * does not remove itself.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { Spinner } from '#board-kit/loading/Spinner.tsx';
import { recordServerTime } from '#core/match/clock.ts';
import { blurredCoverUrl, gameCoverUrl } from '#cosmetics/gameCovers.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { UserId } from '#rules/records/ids.ts';
import type { LoadingGate, LoadingGatePlayer } from '#rules/records/match.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { loadingGateSecondsLeft } from './loadingGate.ts';

interface LoadingGateOverlayProps {
  gate: LoadingGate;
  currentUserId: UserId;
  /** Display names by user UUID. */
  nameByUserId: ReadonlyMap<UserId, string>;
  /** The match should have started by now. */
  onDeadlineReached: () => void;
}

/**
 * Readiness comes first, so a newcomer who has finished shows as ready and not as reading the
 * tutorial.
 */
function statusText({ isNewcomer, isReady }: LoadingGatePlayer): string {
  if (isReady) return 'آماده';
  return isNewcomer ? 'آموزش می‌خواند' : 'در حال بارگذاری';
}

/**
 * An empty list gives the last text: without the length check, having nobody missing would read as
 * everybody being ready. One missing newcomer is enough for the tutorial text, even if others are
 * still loading.
 */
function waitingText(players: LoadingGatePlayer[]): string {
  const missing = players.filter(({ isReady }) => !isReady);
  if (players.length > 0 && missing.length === 0) return 'همه آماده‌اند، بازی شروع می‌شود…';
  return missing.some(({ isNewcomer }) => isNewcomer)
    ? 'یکی از بازیکنان آموزش بازی را می‌خواند'
    : 'یکی از بازیکنان هنوز در حال بارگذاری بازی است';
}

function GatePlayer({ player, name }: { player: LoadingGatePlayer; name: string }) {
  const { userUuid, avatarUrl, isReady } = player;
  return (
    <li className="flex w-19 flex-col items-center gap-1.5">
      <span className={joinClasses('relative rounded-2xl ring-4', isReady ? 'ring-leaf' : 'ring-white/20')}>
        <UserAvatar avatarUrl={avatarUrl} userId={userUuid} alt={name} interactive={false} />
        {!isReady && (
          <span className="absolute inset-0 flex items-center justify-center rounded-2xl bg-night/55">
            <Spinner className="size-6 border-3" />
          </span>
        )}
      </span>
      <span dir="auto" className="max-w-full truncate text-sm font-bold">
        {name}
      </span>
      <span
        className={joinClasses(
          'whitespace-nowrap text-[0.6875rem] font-bold',
          isReady ? 'text-[#8be87a]' : 'text-gold',
        )}
      >
        {statusText(player)}
      </span>
    </li>
  );
}

export function LoadingGateOverlay({
  gate,
  currentUserId,
  nameByUserId,
  onDeadlineReached,
}: LoadingGateOverlayProps) {
  const { deadlineAt, gameSlug, players, serverTime } = gate;
  const [secondsLeft, setSecondsLeft] = useState(() => loadingGateSecondsLeft(deadlineAt));
  // Lets the timer call the latest callback without depending on it, so a parent that passes a new
  // function at each render does not restart the countdown.
  const reportDeadline = useEffectEvent(onDeadlineReached);
  // An empty list satisfies every(), so the length is checked too.
  const areAllReady = players.length > 0 && players.every(({ isReady }) => isReady);

  // Declared before the countdown effect, so that on mount the server's time is recorded before
  // the first count.
  useEffect(() => recordServerTime(serverTime), [serverTime]);

  useEffect(() => {
    const count = () => {
      const left = loadingGateSecondsLeft(deadlineAt);
      setSecondsLeft(left);
      if (left > 0) return;
      clearInterval(timer);
      reportDeadline();
    };
    const timer = setInterval(count, 500);
    // Shows a new deadline at once. It has to follow the assignment of timer, because a deadline
    // already passed makes count clear it straight away, and reading the constant earlier would
    // throw.
    count();
    return () => clearInterval(timer);
  }, [deadlineAt]);

  // Empty strings fall through like missing ones: first the known display name, then a word for
  // the user himself or the userId of somebody else, then a general word for a player.
  const nameOf = ({ userUuid, userId }: LoadingGatePlayer) =>
    nameByUserId.get(userUuid) || (userUuid === currentUserId ? 'شما' : userId) || 'بازیکن';

  return (
    <div
      dir="rtl"
      className="absolute inset-0 z-15 flex flex-col items-center justify-center gap-6 bg-night px-4 pt-14 pb-3 text-center text-white"
    >
      {/* Blurred beforehand: a filter would slow the board down while it measures its frames. */}
      <AssetImage
        src={blurredCoverUrl(gameSlug)}
        draggable={false}
        className="absolute inset-0 size-full object-cover"
      />
      <div className="absolute inset-0 bg-linear-to-b from-black/5 to-black/55" />
      <span className="cover-tile h-40 min-h-0 rounded-3xl!">
        <AssetImage src={gameCoverUrl(gameSlug)} draggable={false} className="size-full object-cover" />
      </span>
      <div className="relative">
        <h2 className="font-display text-3xl">در حال آماده‌سازی بازی</h2>
        <p className="mt-1 text-white/80">{waitingText(players)}</p>
      </div>
      <ul className="relative flex flex-wrap justify-center gap-x-2 gap-y-5">
        {players.map((player) => (
          <GatePlayer key={player.userUuid} player={player} name={nameOf(player)} />
        ))}
      </ul>
      <p className="relative flex items-center gap-2 font-bold" role="status">
        {areAllReady ? (
          <>
            <Spinner className="size-4 border-2" />
            در حال شروع بازی…
          </>
        ) : (
          `شروع خودکار تا ${secondsLeft} ثانیه دیگر`
        )}
      </p>
    </div>
  );
}
