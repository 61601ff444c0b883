/*
 * Lays out seat badges with fixed props, each in a different condition, such as on turn, talking,
 * disconnected or run by a bot. Only two things change: a click on the viewer's badge replaces its
 * message with a longer one, and the owner's menu writes its choice to the output.
 */
import { useState } from 'react';
import { PlayerSeatBadge } from '#board-kit/seats/PlayerSeatBadge.tsx';
import { friend, viewer } from './people.ts';

/**
 * Read once on load, so a render doesn't restart the countdowns. A turn begun 26 seconds before
 * it, out of 30, has 4 seconds left.
 */
const now = Date.now();
/**
 * Spread first in the badges, so a `fullName` given after it wins.
 */
const other = { userUuid: friend.id, userId: friend.userId, fullName: friend.fullName };

/** Every state of a seat. */
export function SeatsScene() {
  const [chosen, setChosen] = useState('');
  const [message, setMessage] = useState('سلام! بزن بریم');
  // `as const` keeps 'danger' a literal type instead of widening it to string.
  const menu = [
    { label: 'ترک اتاق', variant: 'danger' as const, onClick: () => setChosen('left') },
    { label: 'تبدیل به owner بازی', onClick: () => setChosen('owner') },
  ];
  return (
    <main className="flex min-h-dvh flex-wrap content-start justify-center gap-x-6 gap-y-12 bg-[#5aa457] px-4 pt-24">
      <PlayerSeatBadge
        userUuid={viewer.id}
        userId={viewer.userId}
        fullName={viewer.fullName}
        isSelf
        isOwner
        isReady
        gameScore={900}
        isCurrentTurn
        turnStartedAt={now - 8000}
        turnDurationSeconds={30}
        floatingMessage={message}
        onClick={() => setMessage('این یک پیام بلندتر است که در دو خط جا می‌شود و بعد کوتاه می‌شود')}
      />
      <PlayerSeatBadge {...other} gameScore={4200} hasSubscription isReady={false} isTalking />
      <PlayerSeatBadge {...other} fullName="ربات شطرنج" isBot cancelRequested />
      <PlayerSeatBadge {...other} isConnected={false} disconnectedUntil={now + 65_000} isDeafened />
      <PlayerSeatBadge
        {...other}
        isConnected={false}
        disconnectedUntil={now + 20_000}
        isCurrentTurn
        turnStartedAt={now - 26_000}
        turnDurationSeconds={30}
      />
      <PlayerSeatBadge {...other} fullName="نگار" ownerMenuItems={menu} />
      <output data-testid="chosen">{chosen}</output>
    </main>
  );
}
