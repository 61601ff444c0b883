/*
 * Hands fixed texts and settings to the shared GameTutorial, which receives the caller's props
 * first, so the values set here win over props of the same name.
 */
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';

/**
 * The numbers in these texts (52 cards, 13 each, 7 tricks to win) are typed in, as is the step
 * number in each title. A change of the rules or of the order must be repeated here.
 */
const steps = [
  {
    title: 'آموزش حکم - مرحله 1',
    text: 'چهار نفر دور میز می‌نشینند: دو نفر تیم قرمز و دو نفر تیم آبی. اول 52 کارت وسط میز جمع می‌شود، بعد چهار کارت به حاکم می‌رسد تا خال یکی از آن‌ها را حکم کند.',
  },
  {
    title: 'آموزش حکم - مرحله 2',
    text: 'بعد از انتخاب حکم، 52 کارت بین بازیکن‌ها پخش می‌شود؛ به هر نفر 13 کارت. هر کس فقط کارت‌های خودش را می‌بیند. برای بازی کردن، کارت را با انگشت به طرف وسط میز بکش.',
  },
  {
    title: 'آموزش حکم - مرحله 3',
    text: 'باید همان خالی را بازی کنی که دست با آن شروع شده است. اگر نداری، هر کارتی آزاد است، حتی حکم. بالاترین حکم دست را می‌برد و اگر حکمی نباشد، بالاترین کارت خال زمین. بازی 13 دست دارد و هر تیمی که 7 دست بگیرد برنده است.',
  },
];

/** Opens only from the menu, as the hakem has little time at the start. */
export const HokmTutorial = (props: TutorialProps) => (
  <GameTutorial
    {...props}
    buttonText="آموزش حکم"
    steps={steps}
    seenKey="hokmPasoorTutorialSeen"
    opensItself={false}
  />
);
