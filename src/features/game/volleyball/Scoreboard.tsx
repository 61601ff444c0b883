/*
 * Shows the points of both teams and the match clock in a pill, with one line of text below it at
 * most. After a point that line names the team that scored; in the first seconds of the match it
 * tells a player his team and what to do. All of it follows from the props and the seconds left
 * until `endsAt`.
 */
import { MatchClock, useSecondsLeft } from '#board-kit/MatchClock.tsx';
import { gameCatalogue } from '#rules/catalogue.ts';
import '#board-kit/scorePill.css';
import type { VolleyballSnapshotData } from '#rules/records/realtime.ts';
import type { VolleyballSide } from '#rules/volleyball/court.ts';

export type Score = Pick<VolleyballSnapshotData, 'points' | 'scoringSide'>;

/**
 * Indexed by side, like `sides` below: 0 is red and 1 is blue, the same order as in `points`.
 */
const teamNames = ['قرمز', 'آبی'] as const;
/** The pill has the colour of the user's team. */
const sides = ['red', 'blue'] as const;
const matchSeconds = gameCatalogue.volleyball.matchTimeLimitSeconds;
/** How long the aim of the game is shown at the start. */
const hintSeconds = 7;

interface ScoreboardProps extends Score {
  /** Milliseconds since the epoch; null before the first snapshot. */
  endsAt: number | null;
  /** Null for spectators. */
  ownSide: VolleyballSide | null;
}

export function Scoreboard({ endsAt, ownSide, points: [red, blue], scoringSide }: ScoreboardProps) {
  const secondsLeft = useSecondsLeft(endsAt);
  // Full time stands on the clock before the first snapshot, and it is also the cap if `endsAt`
  // lies further ahead than a whole match. The hint below instead takes unknown time as 0, and so
  // stays hidden until the time is known.
  const seconds = Math.min(matchSeconds, secondsLeft ?? matchSeconds);
  return (
    <div
      dir="rtl"
      className="pointer-events-none absolute inset-x-0 top-[12%] flex flex-col items-center gap-1.5 text-white"
    >
      <div className="score-pill" data-side={ownSide === null ? undefined : sides[ownSide]}>
        <i className="is-red" />
        <p role="status">
          <span className="text-[#ff9d9d]">قرمز {red}</span>
          <span className="opacity-45">{' · '}</span>
          <span className="text-[#8fdcff]">آبی {blue}</span>
        </p>
        <i className="is-blue" />
        <MatchClock seconds={seconds} className="border-white/25 border-r pr-2.5" />
      </div>
      {scoringSide !== null && (
        <p role="status" className="rounded-full bg-night/70 px-4 py-1 font-bold">
          امتیاز تیم {teamNames[scoringSide]}
        </p>
      )}
      {scoringSide === null && ownSide !== null && (secondsLeft ?? 0) > matchSeconds - hintSeconds && (
        <p className="rounded-2xl bg-night/70 px-4 py-2 text-center text-sm leading-6 font-bold">
          تو در تیم {teamNames[ownSide]} هستی.
          <br />
          زیر توپ بایست تا به زمین حریف برگردد.
        </p>
      )}
    </div>
  );
}
