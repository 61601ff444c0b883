/*
 * Shows the arena model, enlarged so that its ring of places meets the ring the players stand in.
 */
import { useMemo } from 'react';
import { Mesh } from 'three';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { hotPotatoSeatRadius } from '../ring.ts';
import { arenaModelUrl } from './models.ts';

/** Radius of the players' ring in the model. */
const modelSeatRadius = 0.72;

export function HotPotatoArena({ shadows }: { shadows: boolean }) {
  const { scene } = useMediaGltf(arenaModelUrl);
  const arena = useMemo(() => {
    // The copy has its own meshes, so the shadow flag does not change the loaded model.
    const copy = scene.clone();
    copy.traverse((part) => {
      if (part instanceof Mesh) part.receiveShadow = shadows;
    });
    return copy;
  }, [scene, shadows]);
  // 2.4 / 0.72 makes it about 3.33 times as large.
  return <primitive object={arena} scale={hotPotatoSeatRadius / modelSeatRadius} />;
}
