import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { type Group, Mesh, MeshBasicMaterial, MeshStandardMaterial, Vector3 } from 'three';
import { useMediaGltf } from '#runtime/board/loading/modelLoading.ts';
import { bloodSplashConfig, bloodSplashCurve } from '#runtime/effects/bloodSplash.ts';
import { bombExplosionEffectJson } from '#runtime/effects/bombExplosion.ts';
import { EffectClipRenderer } from '#runtime/effects/EffectClipRenderer.tsx';
import { computeFacingQuaternion } from '#runtime/effects/facing.ts';
import { loadHealingHpClip } from '#runtime/effects/healing.ts';
import { muzzleFlashEffect } from '#runtime/effects/muzzleFlash.ts';
import { parseEffectDocument } from '#runtime/effects/readEffect.ts';
import type { CharacterView } from './view.ts';

interface EffectProps {
  view: CharacterView;
  muzzle: RefObject<Group | null>;
}

/** Milliseconds since the start of a looping effect, or the selected moment of it. */
function useEffectTime(durationMs: number, moment: number | null): () => number {
  const start = useRef(performance.now());
  return () =>
    moment === null ? (performance.now() - start.current) % (durationMs + 400) : moment * durationMs;
}

function BloodSplash({ moment }: { moment: number | null }) {
  const { scene } = useMediaGltf(bloodSplashConfig.url);
  const group = useRef<Group>(null);
  const time = useEffectTime(bloodSplashConfig.durationMs, moment);
  const { splash, material } = useMemo(() => {
    const splash = scene.clone();
    const material = new MeshBasicMaterial({
      color: bloodSplashConfig.tint,
      transparent: true,
      depthWrite: false,
      toneMapped: false,
    });
    splash.traverse((mesh) => {
      if (!(mesh instanceof Mesh)) return;
      if (mesh.material instanceof MeshStandardMaterial) material.map = mesh.material.map;
      mesh.material = material;
      mesh.renderOrder = 28;
    });
    return { splash, material };
  }, [scene]);
  useEffect(() => () => material.dispose(), [material]);
  useFrame(({ camera }) => {
    if (!group.current) return;
    const { scale, opacity } = bloodSplashCurve(time());
    computeFacingQuaternion(group.current.quaternion, camera, group.current.getWorldPosition(place), [
      'x',
      'y',
    ]);
    group.current.scale.setScalar(scale);
    material.opacity = opacity;
  });
  return (
    <group ref={group} position={[0, 1.1, -0.6]}>
      <primitive object={splash} />
    </group>
  );
}

const place = new Vector3();

function Clip({ name, moment }: { name: 'bomb' | 'muzzle' | 'healing'; moment: number | null }) {
  const clip = useMemo(() => {
    if (name === 'healing') return loadHealingHpClip();
    return name === 'muzzle' ? muzzleFlashEffect : parseEffectDocument(bombExplosionEffectJson);
  }, [name]);
  const time = useEffectTime(clip.durationMs, moment);
  return <EffectClipRenderer key={name} clip={clip} time={time} />;
}

/** An effect at the position where the games show it. */
export function Effect({ view: { effect, moment }, muzzle }: EffectProps) {
  return (
    <>
      <group ref={muzzle}>{effect === 'muzzle' && <Clip name={effect} moment={moment} />}</group>
      {effect === 'bomb' && (
        <group position-y={1.15}>
          <Clip name={effect} moment={moment} />
        </group>
      )}
      {effect === 'healing' && <Clip name={effect} moment={moment} />}
      {effect === 'blood' && <BloodSplash moment={moment} />}
    </>
  );
}
