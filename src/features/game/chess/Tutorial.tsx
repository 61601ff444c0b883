/*
 * Passes three fixed help texts, a button label and the chess key of `firstTutorials` to the
 * shared tutorial component.
 */
import type { TutorialProps } from '#board-kit/boardProps.ts';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';
import { firstTutorials } from '#rules/firstTutorials.ts';

/**
 * The rules are written out by hand, such as one minute for a turn and an automatic legal move
 * after it. When such a rule changes, its text must change too.
 */
const steps = [
  {
    title: 'حرکت مهره‌ها',
    text: 'روی یکی از مهره‌هایت بزن تا خانه‌های مجازش را ببینی، بعد روی یکی از آن خانه‌ها بزن. می‌توانی مهره را با انگشت یا موس هم بکشی و در خانهٔ مقصد رها کنی.',
  },
  {
    title: 'قلعه‌رفتن',
    text: 'برای قلعه‌رفتن، شاه را دو خانه به سمت رخ ببر. شاه و آن رخ نباید پیش‌تر حرکت کرده باشند، خانه‌های بین آن‌ها باید خالی باشند و خانهٔ شروع، مسیر و مقصد شاه نباید زیر حملهٔ حریف باشند.',
  },
  {
    title: 'زمان نوبت و تبدیل پیاده',
    text: 'هر نوبت یک دقیقه وقت دارد و بعد از آن یک حرکت مجاز به‌طور خودکار انجام می‌شود. پیاده‌ای که به ردیف آخر برسد می‌تواند به وزیر، رخ، فیل یا اسب تبدیل شود.',
  },
];

/**
 * The chess values follow the spread, so they win over props of the same name.
 */
export const ChessTutorial = (props: TutorialProps) => (
  <GameTutorial {...props} buttonText="آموزش شطرنج" steps={steps} seenKey={firstTutorials.chess} />
);
