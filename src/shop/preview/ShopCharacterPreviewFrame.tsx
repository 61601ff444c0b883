/*
 * Loads the 3D character preview on demand and shows a loading message until the figure has been
 * framed, or the fallback if it fails. The error boundary is keyed by skin, so another skin starts
 * afresh with its own download attempt and loading state.
 */
import { lazy, type ReactNode, Suspense, useCallback, useState } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { PreviewErrorBoundary } from './PreviewErrorBoundary.tsx';

interface ShopCharacterPreviewFrameProps {
  skinId: string;
  name: string;
  /** Shown when the 3D view fails. */
  fallback: ReactNode;
  sizeClass?: string;
}

export function ShopCharacterPreviewFrame({
  skinId,
  name,
  fallback,
  sizeClass = 'h-32 w-28 sm:h-36 sm:w-32',
}: ShopCharacterPreviewFrameProps) {
  return (
    <div className={joinClasses('relative grid place-items-center', sizeClass)}>
      <PreviewErrorBoundary key={skinId} fallback={fallback}>
        <ShopCharacterPreview skinId={skinId} name={name} />
      </PreviewErrorBoundary>
    </div>
  );
}

/** A failed download is not remembered: the next opening tries again. */
const loadCanvas = () =>
  lazy(async () => {
    const [{ ShopCharacterPreviewCanvas }, { forgetFailedModels }] = await Promise.all([
      import('./ShopCharacterPreviewCanvas.tsx'),
      import('#board-kit/loading/modelLoading.ts'),
    ]);
    // Runs before the canvas can render, so models that failed earlier are requested again.
    forgetFailedModels();
    return { default: ShopCharacterPreviewCanvas };
  });

function ShopCharacterPreview({ skinId, name }: { skinId: string; name: string }) {
  // The initializer creates one lazy component per mount; a new one on each render would remount
  // the canvas.
  const [Canvas] = useState(loadCanvas);
  const [isReady, setReady] = useState(false);
  // Must keep its identity, because PreviewTurntable frames the figure again whenever onReady
  // changes.
  const markReady = useCallback(() => setReady(true), []);
  return (
    <>
      <Suspense fallback={null}>
        <Canvas skinId={skinId} name={name} onReady={markReady} />
      </Suspense>
      {!isReady && (
        <p role="status" className="absolute inset-0 grid place-items-center text-sm font-bold text-white">
          در حال بارگذاری…
        </p>
      )}
    </>
  );
}
