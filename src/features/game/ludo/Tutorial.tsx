/*
 * Supplies the four tutorial steps of ludo and passes them to the shared tutorial component.
 */
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';
import { firstTutorials } from '#rules/firstTutorials.ts';

/**
 * The texts state rules in words, such as leaving the yard with a 6 or losing the turn after
 * three, so they must be changed together with the rules.
 */
const steps = [
  {
    title: 'آموزش منچ - مرحله ۱',
    text: 'هر بازیکن چهار مهره دارد که در خانهٔ گوشهٔ خودش منتظرند. هدف این است که هر چهار مهره را یک دور کامل بچرخانی و در ستون رنگی خودت بنشانی.',
  },
  {
    title: 'آموزش منچ - مرحله ۲',
    text: 'برای تاس ریختن، تاس وسط صفحه یا دکمهٔ «تاس بریز» را لمس کن. فقط با ۶ یک مهره از خانه بیرون می‌آید؛ بعد از آن هر مهره به اندازهٔ عدد تاس جلو می‌رود.',
  },
  {
    title: 'آموزش منچ - مرحله ۳',
    text: 'اگر روی مهرهٔ حریف بنشینی، آن مهره به خانه‌اش برمی‌گردد. هر ۶ یک تاس دیگر جایزه دارد، اما سه تا ۶ پشت سر هم نوبتت را می‌سوزاند.',
  },
  {
    title: 'آموزش منچ - مرحله ۴',
    text: 'مهره‌هایی که می‌توانند حرکت کنند با حلقهٔ سفید می‌درخشند؛ یکی را لمس کن تا برود. ستون رنگی تو چهار خانه دارد و برای بردن باید کاملاً پر شود.',
  },
];

/**
 * The caller's props are spread first, so they can't replace the steps or the key.
 */
export const LudoTutorial = (props: TutorialProps) => (
  <GameTutorial {...props} buttonText="آموزش منچ" steps={steps} seenKey={firstTutorials.ludo} />
);
