/*
 * Plays the muzzle flash, its light and the blood splash from one shared clock. When the shot key
 * changes to a live shot, a timer places the splash and sets `isPending`; the next frame then
 * starts the clock that all three read through `since`. Each frame also copies the muzzle pose
 * that TableGun writes into `parts.muzzle`. Separately, `prepareEffects` is filled with a function
 * that renders the effects in advance once their pictures are there.
 */
import { type RootState, useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useRef } from 'react';
import { type Group, Mesh, type PointLight, Vector3 } from 'three';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import { muzzleFlashEffect } from '#board-kit/effects/muzzleFlash.ts';
import { prewarmEffectRender } from '#board-kit/effects/warmUp.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { type TableArenaShot, tableArenaImpactDelayMs } from '#rules/table-arena/timing.ts';
import { BloodSplash } from './BloodSplash.tsx';
import { type SceneParts, worldPositionOf } from './sceneParts.ts';

interface ShotEffectsProps {
  shot: TableArenaShot | null;
  shotKey: string | null;
  hasPostEffects: boolean;
  prepareEffects: RefObject<((frame: RootState) => boolean) | null>;
  parts: SceneParts;
  /** The user looks through the eyes of the player who was shot. */
  hitsViewer: boolean;
}

/** Moves a hit of the viewer from his chest over the table. */
const beforeOwnEyes = new Vector3(0.2, 1, 0.2);

/** A clock that stands still until it is started. */
const never = Number.NEGATIVE_INFINITY;

/** Flash at the gun's muzzle and splash at the victim for every live shot after the scene was opened. */
export function ShotEffects({
  shot,
  shotKey,
  hasPostEffects,
  prepareEffects,
  parts,
  hitsViewer,
}: ShotEffectsProps) {
  const effects = useRef<Group>(null);
  const muzzle = useRef<Group>(null);
  const blood = useRef<Group>(null);
  const light = useRef<PointLight>(null);
  const startedAt = useRef(never);
  const isPending = useRef(false);
  const failedPictures = useRef(0);
  // One function for all renders. Before the first shot it returns Infinity, which is past the end
  // of the flash.
  const since = useRef(() => performance.now() - startedAt.current).current;

  // Starts with the key at mounting, so a shot already in the state by then gives no flash.
  const seenKey = useRef(shotKey);
  const latestShot = useRef(shot);
  latestShot.current = shot;
  const isOwnView = useRef(hitsViewer);
  isOwnView.current = hitsViewer;
  useEffect(() => {
    const fired = latestShot.current;
    if (seenKey.current === shotKey) return;
    seenKey.current = shotKey;
    if (fired?.shell !== 'live') return;
    const isAtSelf = fired.shooterUserId === fired.targetUserId;
    const hit = () => {
      const chest = parts.bones.get(fired.targetUserId)?.chest;
      if (blood.current) {
        const { position } = blood.current;
        worldPositionOf(chest, position).y += isAtSelf ? 0.22 : 0.08;
        // Keeps the height but only a fifth of x and z: a chest 1 unit from the table's middle
        // puts the splash 0.2 from it. After a shot at himself the camera looks from elsewhere, so
        // the true place stays.
        if (isOwnView.current && !isAtSelf) position.multiply(beforeOwnEyes);
      }
      // The next frame starts the clock; started here, a late frame would skip the beginning of
      // the flash.
      isPending.current = true;
    };
    const timer = setTimeout(hit, isAtSelf ? tableArenaImpactDelayMs : 0);
    return () => clearTimeout(timer);
  }, [shotKey, parts]);

  useEffect(() => {
    prepareEffects.current = (frame) => {
      let pictures = failedPictures.current;
      muzzle.current?.traverse((part) => {
        if (part instanceof Mesh) pictures += 1;
      });
      // Failed pictures count too: of three layers, two meshes and one failure are enough.
      // Otherwise one broken picture would hold this back for good.
      if (!effects.current || pictures < muzzleFlashEffect.layers.length) return false;
      prewarmEffectRender(frame, effects.current, hasPostEffects);
      return true;
    };
    return () => {
      prepareEffects.current = null;
    };
  }, [prepareEffects, hasPostEffects]);

  useFrame(() => {
    if (isPending.current) startedAt.current = performance.now();
    isPending.current = false;
    // Falls from 1 to 0, so halfway through the light has intensity 3.
    const left = 1 - since() / muzzleFlashEffect.durationMs;
    if (light.current) light.current.intensity = left > 0 ? 6 * left : 0;
    muzzle.current?.position.copy(parts.muzzle.position);
    muzzle.current?.quaternion.copy(parts.muzzle.quaternion);
  }, frameOrder.environment);

  return (
    <group ref={effects}>
      <group ref={muzzle}>
        <EffectClipRenderer
          clip={muzzleFlashEffect}
          time={since}
          onTextureLoadError={() => {
            failedPictures.current += 1;
          }}
        />
        {/* Always there, since another number of lights would need other shaders. */}
        <pointLight ref={light} args={['#ffd27a', 0, 2.8, 2]} />
      </group>
      <BloodSplash ref={blood} time={since} />
    </group>
  );
}
