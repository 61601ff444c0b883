import { type Ref, useMemo } from 'react';
import { type Group, Mesh } from 'three';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { tableArenaGunModelUrl } from '#board-kit/rig/skinModels.ts';

/** Direction of the barrel in the gun's model, in radians around the vertical axis. */
export const barrelTurn = Math.atan2(0.516, 0.857);

/** The revolver of the table arena, in its real size. */
export function Gun({ ref }: { ref: Ref<Group> }) {
  const { scene } = useMediaGltf(tableArenaGunModelUrl);
  const gun = useMemo(() => {
    const copy = scene.clone();
    copy.traverse((part) => {
      part.castShadow = part instanceof Mesh;
      part.receiveShadow = part.castShadow;
    });
    return copy;
  }, [scene]);
  return (
    <group ref={ref}>
      <primitive object={gun} />
    </group>
  );
}
