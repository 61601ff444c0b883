/*
 * Feeds the football turn audio from React: once at each change of the relevant state, and on a
 * timer while the passing of time alone can change what is heard.
 */
import { useEffect } from 'react';
import { getGameNow } from '#core/match/clock.ts';
import type { FootballState } from '#rules/football/football.ts';
import type { UserId } from '#rules/records/ids.ts';
import { resetFootballAudio, updateFootballTurnAudio } from './sound/turnAudio.ts';

const tickMs = 250;

/** The crowd, and the announcement and last seconds of the viewer's turn. */
export function useTurnSounds(state: FootballState, currentUserId: UserId | null) {
  const { currentTurnUserId, matchWinnerUserId, startsAt, status, turnDurationSeconds, turnStartedAt } =
    state;

  useEffect(() => {
    const hear = () =>
      updateFootballTurnAudio({
        status,
        currentUserId,
        currentTurnUserId,
        turnStartedAt,
        turnDurationSeconds,
        matchWinnerUserId,
        nowMs: getGameNow(),
      });
    hear();
    const isLater = (time: string | null) => time !== null && Date.parse(time) > getGameNow();
    const isOwnTurn =
      status === 'playing' &&
      currentUserId !== null &&
      currentTurnUserId === currentUserId &&
      !isLater(startsAt);
    // While an opponent's turn runs, nothing here depends on the clock, so the single call above
    // is enough. A turn that begins later needs the timer for its announcement.
    if (!turnStartedAt || !(isOwnTurn || isLater(turnStartedAt))) return;
    const timer = setInterval(hear, tickMs);
    return () => clearInterval(timer);
  }, [
    status,
    currentUserId,
    currentTurnUserId,
    turnStartedAt,
    turnDurationSeconds,
    matchWinnerUserId,
    startsAt,
  ]);

  // Returns the reset itself as the cleanup: it runs on unmount, not on mount.
  useEffect(() => resetFootballAudio, []);
}
