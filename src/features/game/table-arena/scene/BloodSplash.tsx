/*
 * Shows a textured splash that turns to the camera, grows and fades for a fixed time after a hit.
 * The caller moves the outer group through ref and supplies the clock; the frame callback here
 * only drives the inner group and its material.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { DoubleSide, type Group, Mesh, MeshBasicMaterial, MeshStandardMaterial } from 'three';
import { bloodSplashConfig, bloodSplashCurve } from '#board-kit/effects/bloodSplash.ts';
import { computeFacingQuaternion } from '#board-kit/effects/facing.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';

/** The splash is shown that far before the victim's bones, or his body would hide it. */
const bodyRadius = 0.32;

interface BloodSplashProps {
  ref: RefObject<Group | null>;
  /** Milliseconds since the hit. */
  time: () => number;
}

/** The splash where a shot hits; its group is placed by the caller. */
export function BloodSplash({ ref, time }: BloodSplashProps) {
  const { scene } = useMediaGltf(bloodSplashConfig.url);
  const picture = useRef<Group>(null);
  const { splash, material } = useMemo(() => {
    // The clone shares its materials with the loaded model, so the meshes get a material of their
    // own whose opacity can change without touching other splashes.
    const splash = scene.clone();
    const material = new MeshBasicMaterial({
      color: bloodSplashConfig.tint,
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      toneMapped: false,
      fog: false,
    });
    splash.traverse((mesh) => {
      if (!(mesh instanceof Mesh)) return;
      // The texture is taken over before the original material is replaced.
      if (mesh.material instanceof MeshStandardMaterial) material.map = mesh.material.map;
      mesh.material = material;
      mesh.renderOrder = 28;
    });
    return { splash, material };
  }, [scene]);
  // Only the material is disposed of, since the texture and geometry still belong to the shared
  // model.
  useEffect(() => () => material.dispose(), [material]);

  useFrame(({ camera }) => {
    if (!ref.current || !picture.current) return;
    const ms = time();
    // After the duration the picture is hidden and the rest of the frame's work is skipped.
    picture.current.visible = ms < bloodSplashConfig.durationMs;
    if (!picture.current.visible) return;
    const { scale, opacity } = bloodSplashCurve(ms);
    // The mesh sits off centre on the picture's z axis, so this turn also swings it round the hit
    // point.
    computeFacingQuaternion(picture.current.quaternion, camera, ref.current.position, ['x', 'y']);
    picture.current.scale.setScalar(scale);
    material.opacity = opacity;
  });
  return (
    <group ref={ref}>
      <group ref={picture} visible={false}>
        <primitive object={splash} position-z={bodyRadius} />
      </group>
    </group>
  );
}
