/*
 * Fills the shared tutorial with three Persian steps: the goal, moving and jumping, and placing
 * walls.
 */
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';
import { firstTutorials } from '#rules/firstTutorials.ts';

const steps = [
  {
    title: 'آموزش کوریدور - مرحله 1',
    text: 'هدف این است که زودتر از حریف به آن سوی صفحه برسی. مهرهٔ تو از پایین شروع می‌کند و باید به ردیف بالا برسد؛ مهرهٔ حریف برعکس.',
  },
  {
    title: 'آموزش کوریدور - مرحله 2',
    text: 'در هر نوبت یک خانه جلو، عقب یا به پهلو می‌روی. اگر حریف کنارت باشد از رویش می‌پری، و اگر پشت سرش بسته باشد به خانهٔ چپ یا راست او می‌روی.',
  },
  {
    title: 'آموزش کوریدور - مرحله 3',
    text: 'به‌جای حرکت می‌توانی یک دیوار از پایین صفحه بکشی و جلوی حریف بگذاری. فقط یادت باشد که دیوارها هرگز نباید همهٔ راه‌ها را ببندند.',
  },
];

/**
 * The caller's props are spread first, so the button text, steps and seen key set here win over
 * the same props passed in.
 */
export const QuoridorTutorial = (props: TutorialProps) => (
  <GameTutorial {...props} buttonText="آموزش کوریدور" steps={steps} seenKey={firstTutorials.quoridor} />
);
