/*
 * Supplies the texts of the tic-tac-toe tutorial, three steps from the goal to blocking the
 * opponent, and hands them to the shared tutorial component.
 */
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';
import { firstTutorials } from '#rules/firstTutorials.ts';

const steps = [
  {
    title: 'آموزش دوز - مرحله 1',
    text: 'هدف این است که یک ردیف، یک ستون یا یک قطر را با علامت خودت پر کنی.',
  },
  {
    title: 'آموزش دوز - مرحله 2',
    text: 'بازیکن‌ها به نوبت بازی می‌کنند. در نوبت خودت روی یک خانهٔ خالی بزن تا علامت تو، X یا O، در آن قرار بگیرد.',
  },
  {
    title: 'آموزش دوز - مرحله 3',
    text: 'حواست به حریف باشد: پیش از آن‌که سه‌تایی‌اش کامل شود جلویش را بگیر و هم‌زمان راه برد خودت را بساز.',
  },
];

/**
 * The spread comes first, so the values set here win over the caller's.
 */
export const TicTacToeTutorial = (props: TutorialProps) => (
  <GameTutorial {...props} buttonText="آموزش دوز" steps={steps} seenKey={firstTutorials.tic_tac_toe} />
);
