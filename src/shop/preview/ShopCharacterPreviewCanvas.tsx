import { Canvas } from '@react-three/fiber';
import { Suspense, useState } from 'react';
import { WebGLRenderer } from 'three';
import { skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { PreviewTurntable } from './PreviewTurntable.tsx';
import { createTurntable, drag, grab, letGo } from './turntable.ts';

interface ShopCharacterPreviewCanvasProps {
  skinId: string;
  /** Accessible name of the picture. */
  name: string;
  onReady: () => void;
}

/** A character that can be spun with a finger. Errors reach the surrounding error boundary. */
export function ShopCharacterPreviewCanvas({ skinId, name, onReady }: ShopCharacterPreviewCanvasProps) {
  const [turntable] = useState(createTurntable);
  const [failure, setFailure] = useState<unknown>(null);
  if (failure) throw failure;

  return (
    <div
      role="img"
      aria-label={name}
      className="size-full cursor-grab touch-pan-y select-none active:cursor-grabbing"
      onPointerDown={({ currentTarget, nativeEvent }) => {
        if (grab(turntable, nativeEvent)) currentTarget.setPointerCapture(nativeEvent.pointerId);
      }}
      onPointerMove={({ nativeEvent }) => drag(turntable, nativeEvent)}
      onPointerUp={({ nativeEvent }) => letGo(turntable, nativeEvent)}
      onPointerCancel={({ nativeEvent }) => letGo(turntable, nativeEvent)}
      onLostPointerCapture={({ nativeEvent }) => letGo(turntable, nativeEvent)}
    >
      <Canvas
        orthographic
        camera={{ position: [0, 0, 4], near: 0.01 }}
        dpr={[1, 1.5]}
        shadows="percentage"
        // The dialog opens with a zoom, which must not count as the view's size.
        resize={{ offsetSize: true, scroll: false }}
        gl={async (defaults) => {
          try {
            return new WebGLRenderer({ ...defaults, alpha: true, antialias: true });
          } catch (error) {
            setFailure(error);
            // The scene never starts: this component is about to be replaced.
            return new Promise<never>(() => {});
          }
        }}
      >
        <ambientLight intensity={0.85} />
        <hemisphereLight color="#fff4e5" groundColor="#8aa0c8" intensity={0.55} />
        <directionalLight position={[-1.4, 1.2, 2]} intensity={0.4} />
        <Suspense fallback={null}>
          <PreviewTurntable bodyUrl={skinModelUrl(skinId)} turntable={turntable} onReady={onReady} />
        </Suspense>
      </Canvas>
    </div>
  );
}
