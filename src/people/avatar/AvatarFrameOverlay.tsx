/*
 * Lays the frame with a given id over an avatar and loads the drawing code on demand. Nothing is
 * shown while that code loads, and a failure removes only the frame. The key on the boundary gives
 * each frame id a fresh one, so one failed frame does not hide the next.
 */
import { lazy, Suspense } from 'react';
import { loadCode } from '#media/patientLoad.ts';
import { startHasEnded } from '#ui/onDemand.tsx';
import { AvatarFrameErrorBoundary } from './AvatarFrameErrorBoundary.tsx';
import { type AvatarFrameId, avatarFrames } from './avatarFrames.ts';

const AvatarLottieFrame = lazy(async () => {
  // The import starts only after this promise resolves.
  await startHasEnded;
  // A failure is kept until the page is reloaded.
  return loadCode(
    () => import('./AvatarLottieFrame.tsx'),
    (_failures, error) => console.warn('avatar frames did not load', error),
  );
});

/** Covers the whole box of an avatar. */
export function AvatarFrameOverlay({ frameId }: { frameId: AvatarFrameId }) {
  const { src, animated } = avatarFrames[frameId];
  return (
    <span className="pointer-events-none absolute inset-0 z-10" aria-hidden="true">
      <AvatarFrameErrorBoundary key={frameId}>
        <Suspense>
          <AvatarLottieFrame src={src} animated={animated} />
        </Suspense>
      </AvatarFrameErrorBoundary>
    </span>
  );
}
