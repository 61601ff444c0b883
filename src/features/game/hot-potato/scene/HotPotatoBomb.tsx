/*
 * Draws the bomb and animates its size, glow and light in each frame from the time left on the
 * fuse. One pulse drives all three, and the urgency sets both its speed and its strength. The
 * group starts hidden; the caller shows and moves it through `ref`.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { type Group, Mesh, MeshStandardMaterial, type PointLight } from 'three';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { getGameNow } from '#core/match/clock.ts';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import { computeHotPotatoFuse, getBombLightIntensity, getBombPulseRate, getBombUrgency } from '../fuse.ts';
import { bombModelUrl } from './models.ts';

interface Glow {
  material: MeshStandardMaterial;
  /** Of the model. */
  intensity: number;
  /**
   * Sparks flicker even when calm, while body and band glow beyond the model's own level only as
   * panic rises.
   */
  isSpark: boolean;
}

interface HotPotatoBombProps {
  state: HotPotatoState;
  shadows: boolean;
  hasLight: boolean;
  ref: RefObject<Group | null>;
}

/** The bomb pulses faster and glows brighter the shorter its fuse gets; its group is placed by the caller. */
export function HotPotatoBomb({ state, shadows, hasLight, ref }: HotPotatoBombProps) {
  const { scene } = useMediaGltf(bombModelUrl);
  const light = useRef<PointLight>(null);
  const phase = useRef(0);

  const { bomb, glows } = useMemo(() => {
    // Cloning the scene copies its nodes but still shares the materials with the loaded model.
    const bomb = scene.clone();
    const glows: Glow[] = [];
    bomb.traverse((part) => {
      if (!(part instanceof Mesh) || !(part.material instanceof MeshStandardMaterial)) return;
      part.castShadow = shadows;
      part.receiveShadow = shadows;
      const isSpark = /spark/i.test(part.name);
      if (!isSpark && !/body|band/i.test(part.name)) return;
      // An own material, so that the changing glow does not reach other users of the model.
      const material = part.material.clone();
      part.material = material;
      glows.push({ material, intensity: material.emissiveIntensity, isSpark });
    });
    return { bomb, glows };
  }, [scene, shadows]);
  // Only the cloned materials belong to this component; the geometry is shared and must stay.
  useEffect(
    () => () => {
      for (const { material } of glows) material.dispose();
    },
    [glows],
  );

  useFrame((_, frameSeconds) => {
    const { remainingSeconds } = computeHotPotatoFuse(state, getGameNow());
    const { beepPanicSeconds } = state;
    // Brings the urgency from 1 to 5 down to 0 to 1.
    const panic = (getBombUrgency(remainingSeconds, beepPanicSeconds) - 1) / 4;
    // Adds up the phase instead of multiplying time by the rate: the rate rises from 2.4 to 12
    // pulses a second, and a product would jump whenever it changes.
    phase.current += frameSeconds * getBombPulseRate(remainingSeconds, beepPanicSeconds);
    const pulse = 0.5 + 0.5 * Math.sin(2 * Math.PI * phase.current);
    // Swells by up to 8% when calm and up to 26% in full panic.
    bomb.scale.setScalar(1 + pulse * (0.08 + 0.18 * panic));
    for (const { material, intensity, isSpark } of glows) {
      // At full panic a spark shines at 1.35 to 2.25 times its own intensity; the body gains 0.8
      // to 2.
      material.emissiveIntensity = isSpark
        ? intensity * (0.55 + 0.9 * pulse + 0.8 * panic)
        : intensity + panic * (0.8 + 1.2 * pulse);
    }
    // Absent when `hasLight` is false.
    if (light.current) {
      light.current.intensity =
        getBombLightIntensity(remainingSeconds, beepPanicSeconds) * (0.45 + 0.9 * pulse);
    }
  });

  return (
    <group ref={ref} visible={false}>
      <primitive object={bomb} />
      {/* In the middle of the bomb: at its spark it would be so near to the holder's chin that it dazzles. */}
      {hasLight && <pointLight ref={light} args={['#ff2222', 0, 3.5, 2]} />}
    </group>
  );
}
