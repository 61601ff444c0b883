/*
 * Opens the canvas with the settings of the chosen graphics quality and puts the scene, the
 * caller's children and the ready signal into it. The signal gets the list of models and the
 * explosion's warm-up function.
 */
import { Canvas, type RootState } from '@react-three/fiber';
import { type ReactNode, useRef } from 'react';
import { SceneReadySignal } from '#board-kit/loading/SceneReadySignal.tsx';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import { cameraStart } from './cameraRig.ts';
import { HotPotatoScene, type HotPotatoSceneProps } from './HotPotatoScene.tsx';
import { arenaModelUrl, bombModelUrl } from './models.ts';

interface HotPotatoViewProps extends HotPotatoSceneProps {
  /** Further components that need the scene's camera. */
  children: ReactNode;
}

/** The 3D view; fills its parent element. */
export function HotPotatoView({ children, ...props }: HotPotatoViewProps) {
  const { quality, state } = props;
  // The quality is also the canvas's key, so changing it builds a new canvas and scene. The camera
  // rig and the presentation come from the caller and live on.
  const { dpr, performanceMin, postFx, shadows } = getGraphicsProfile(quality);
  // Filled by the explosion in the scene and handed to the ready signal, which are siblings and
  // share it only through this ref.
  const prepareEffects = useRef<((frame: RootState) => boolean) | null>(null);
  // Includes players who are out, as they stay in the ring. Players with the same skin give the
  // same address twice.
  const skins = state.players.map(({ skinItemId }) => skinModelUrl(skinIdOfItem(skinItemId)));
  return (
    <Canvas
      key={quality}
      flat={postFx !== 'off'}
      shadows={shadows && 'percentage'}
      dpr={dpr}
      performance={{ min: performanceMin }}
      gl={{ antialias: false, stencil: false, powerPreference: 'high-performance' }}
      camera={{ fov: 80, near: 0.1, far: 100, position: cameraStart }}
    >
      <HotPotatoScene {...props} prepareEffects={prepareEffects} />
      {children}
      <SceneReadySignal
        modelUrls={[arenaModelUrl, bombModelUrl, defaultSkinModelUrl, ...skins]}
        quality={quality}
        prepareEffects={prepareEffects}
      />
    </Canvas>
  );
}
