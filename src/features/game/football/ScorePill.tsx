import { useState } from 'react';
import type { FootballUiSummary } from './pitch.ts';

/** The viewer's goals are blue. While a shot is shown, its goal is not given away before the ball is in the net. */
export function ScorePill({ busy, goalFlash, isMyTurn, myGoals, oppGoals }: FootballUiSummary) {
  const [score, setScore] = useState({ myGoals, oppGoals });
  const isNew = score.myGoals !== myGoals || score.oppGoals !== oppGoals;
  if (isNew && (!busy || goalFlash)) setScore({ myGoals, oppGoals });
  return (
    <p
      role="status"
      dir="ltr"
      className="football-score"
      data-my-turn={isMyTurn || undefined}
      aria-label={`شما ${score.myGoals}، حریف ${score.oppGoals}`}
    >
      <i />
      <b key={`my ${score.myGoals}`}>{score.myGoals}</b>
      <span>:</span>
      <b key={`opponent ${score.oppGoals}`}>{score.oppGoals}</b>
      <i />
    </p>
  );
}
