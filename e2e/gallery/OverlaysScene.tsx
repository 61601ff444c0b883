/*
 * Shows an empty board in its frame and lets four buttons choose what lies over it. One `shown`
 * value holds the choice, so a flash and the round overlay can't appear together. Flashes are
 * drawn inside the frame and the round overlay beside it, while the tutorial is mounted all the
 * time.
 */
import { useState } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import { GameFlashOverlay } from '#board-kit/GameFlashOverlay.tsx';
import { GameTutorial } from '#board-kit/GameTutorial.tsx';
import { RoundOverlay } from '#board-kit/RoundOverlay.tsx';
import { Button3D } from '#ui/buttons/Button3D.tsx';

const steps = [
  { title: 'هدف بازی', text: 'سه مهره‌ات را در یک ردیف، ستون یا قطر بچین و زودتر از حریف برنده شو.' },
  { title: 'نوبت‌ها', text: 'هر بار یک خانهٔ خالی را لمس کن. بعد از تو نوبت حریف است.' },
  { title: 'دورها', text: 'کسی که دورهای بیشتری ببرد، برندهٔ مسابقه است.' },
];
/**
 * Each key is at once a button's name, the value of `shown` and the tone of the flash; each pair
 * is text, then subtitle. 'round' has no entry here, so it must be ruled out before the lookup.
 */
const flashes = {
  positive: ['گل!', 'GOAL'],
  negative: ['گل حریف!', 'CONCEDED'],
  neutral: ['مساوی', 'DRAW'],
} as const;

/** A board in its frame with everything that can be shown over boards. */
export function OverlaysScene() {
  // Null only until the first click. Another tone changes the flash's key and mounts a new one;
  // the same tone again changes nothing.
  const [shown, setShown] = useState<keyof typeof flashes | 'round' | null>(null);
  return (
    <main className="relative flex h-dvh flex-col bg-[#2f6b4f] pt-20">
      <BoardGameFrame
        matchStarted
        controls={
          <div className="flex justify-center gap-2 pb-4">
            {(['positive', 'negative', 'neutral', 'round'] as const).map((name) => (
              <Button3D key={name} text={name} height="36px" onClick={() => setShown(name)} />
            ))}
          </div>
        }
      >
        <div className="size-full rounded-3xl border-4 border-white bg-cream" />
        {shown && shown !== 'round' && (
          <GameFlashOverlay
            key={shown}
            text={flashes[shown][0]}
            subtitle={flashes[shown][1]}
            tone={shown}
            className="z-20"
            durationMs={2000}
          />
        )}
      </BoardGameFrame>
      {shown === 'round' && <RoundOverlay currentRound={2} rounds={3} />}
      <GameTutorial buttonText="آموزش" steps={steps} seenKey="galleryTutorialSeen" isMatchWaiting />
    </main>
  );
}
