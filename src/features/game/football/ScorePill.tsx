import { useState } from 'react';
import '#board-kit/scorePill.css';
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
      className="football-score score-pill"
      data-my-turn={isMyTurn || undefined}
      data-side={isMyTurn ? 'blue' : 'red'}
      aria-label={`شما ${score.myGoals}، حریف ${score.oppGoals}`}
    >
      <i className="is-blue" />
      <b key={`my ${score.myGoals}`}>{score.myGoals}</b>
      <span>:</span>
      <b key={`opponent ${score.oppGoals}`}>{score.oppGoals}</b>
      <i className="is-red" />
    </p>
  );
}
