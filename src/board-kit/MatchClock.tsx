import { useEffect, useState } from 'react';
import { getServerNow } from '#core/match/clock.ts';
import { formatCountdown } from './seats/seatClock.ts';

/** Whole seconds until a time of the server; null while it is not known. */
export function useSecondsLeft(endsAt: number | null): number | null {
  const [seconds, setSeconds] = useState<number | null>(null);
  useEffect(() => {
    if (endsAt === null) return setSeconds(null);
    const update = () => setSeconds(Math.max(0, Math.ceil((endsAt - getServerNow()) / 1000)));
    update();
    const timer = setInterval(update, 200);
    return () => clearInterval(timer);
  }, [endsAt]);
  return seconds;
}

interface MatchClockProps {
  seconds: number;
  className?: string;
}

/** The rest of a match in minutes and seconds; its last seconds are yellow. */
export const MatchClock = ({ className = '', seconds }: MatchClockProps) => (
  <p
    role="timer"
    dir="ltr"
    className={`pointer-events-none text-sm leading-5 font-bold tabular-nums [text-shadow:0_1px_3px_#0b2b4799] ${seconds <= 10 ? 'text-[#ffe08a]' : 'text-white'} ${className}`}
  >
    {formatCountdown(seconds)}
  </p>
);

/** Beside the menu button, for boards without a place of their own for the time. */
export function CornerClock({ endsAt, matchSeconds }: { endsAt: number | null; matchSeconds: number }) {
  const seconds = useSecondsLeft(endsAt);
  if (seconds === null) return null;
  return (
    <MatchClock
      seconds={Math.min(matchSeconds, seconds)}
      className="absolute z-1 top-[calc(env(safe-area-inset-top,0px)+0.9rem)] left-16 rounded-full bg-night/70 px-3 py-0.5"
    />
  );
}
