import { type RootState, useFrame } from '@react-three/fiber';
import { Component, type ErrorInfo, type ReactNode, type RefObject, Suspense, useRef } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { markBoardReady } from './boardLoadStore.ts';
import { useMediaGltfList } from './modelLoading.ts';
import { useBoardReadyProbe } from './useBoardReadyProbe.ts';

/** An error in loading a model counts as ready: a match without the model is better than none. */
export class SceneReadyErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    console.error('[SceneReadySignal] failed to load scene models', error, info.componentStack);
    markBoardReady();
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}

interface SceneReadySignalProps {
  modelUrls: readonly string[];
  /** The scene's current quality. */
  quality: GraphicsQuality;
  /** Called every frame until it returns true, which means that the scene's effects are prepared. */
  prepareEffects: RefObject<((frame: RootState) => boolean) | null>;
}

function FrameSignal({ modelUrls, quality, prepareEffects }: SceneReadySignalProps) {
  useMediaGltfList(modelUrls);
  const report = useBoardReadyProbe();
  const isPrepared = useRef(false);

  useFrame((frame) => {
    if (!isPrepared.current && prepareEffects.current) {
      try {
        if (!prepareEffects.current(frame)) return;
      } catch (error) {
        console.error('[SceneReadySignal] failed to prepare effects', error);
      }
      isPrepared.current = true;
    }
    report(quality);
  });

  return null;
}

/** Reports that a 3D scene has loaded everything and renders. Place it inside the scene. */
export function SceneReadySignal(props: SceneReadySignalProps) {
  return (
    <SceneReadyErrorBoundary>
      <Suspense fallback={null}>
        <FrameSignal {...props} />
      </Suspense>
    </SceneReadyErrorBoundary>
  );
}
