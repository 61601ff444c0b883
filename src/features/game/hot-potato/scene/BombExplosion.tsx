/*
 * Shows the explosion effect at the victim's seat, moved a little towards the camera. The effect
 * stays mounted but hidden while there is nothing to show, so its layers can load and be warmed up
 * beforehand. Through `prepareEffects` it hands out a function that does this warming up and tells
 * whether it could.
 */
import { type RootState, useFrame } from '@react-three/fiber';
import { type RefObject, useCallback, useEffect, useRef } from 'react';
import { type Group, Mesh, Vector3 } from 'three';
import { bombExplosionEffectJson } from '#board-kit/effects/bombExplosion.ts';
import { EffectClipRenderer } from '#board-kit/effects/EffectClipRenderer.tsx';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import { prewarmEffectRender } from '#board-kit/effects/warmUp.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ShownExplosion } from '../presentation.ts';
import type { GroundPoint } from '../ring.ts';

const explosionHeight = 1.15;
/** Towards the camera, so that the fire is not hidden inside the victim. */
const explosionAdvance = 0.7;
const explosionEffect = parseEffectDocument(bombExplosionEffectJson);

const towardsCamera = new Vector3();

interface BombExplosionProps {
  explosion: ShownExplosion | null;
  seats: ReadonlyMap<UserId, GroundPoint>;
  hasPostEffects: boolean;
  /**
   * Filled while the explosion is mounted; returns false until the effect is complete enough to be
   * warmed up, so it has to be called again.
   */
  prepareEffects: RefObject<((frame: RootState) => boolean) | null>;
}

/** The latest explosion. It needs no models, so it can be seen before the players. */
export function BombExplosion({ explosion, seats, hasPostEffects, prepareEffects }: BombExplosionProps) {
  const effect = useRef<Group>(null);
  // A ref, since a failed texture needs no new render.
  const failedPictures = useRef(0);
  // Without an explosion the effect's time is minus infinity, so its clip has not begun.
  const startedAt = explosion?.startedAt ?? Number.POSITIVE_INFINITY;
  const time = () => performance.now() - startedAt;
  const countFailure = useCallback(() => {
    failedPictures.current += 1;
  }, []);

  useEffect(() => {
    prepareEffects.current = (frame) => {
      // A layer counts once it has a mesh or its texture has failed. Without the failures, one
      // broken picture would keep the answer at false for good.
      let pictures = failedPictures.current;
      effect.current?.traverse((part) => {
        if (part instanceof Mesh) pictures += 1;
      });
      if (!effect.current || pictures < explosionEffect.layers.length) return false;
      prewarmEffectRender(frame, effect.current, hasPostEffects);
      return true;
    };
    return () => {
      prepareEffects.current = null;
    };
  }, [prepareEffects, hasPostEffects]);

  // Undefined, and so hidden, when the victim is unknown or has no seat.
  const seat = explosion?.victimId ? seats.get(explosion.victimId) : undefined;
  useFrame(({ camera }) => {
    if (!seat || !effect.current) return;
    // `set` returns the group's own position, so `add` moves the group itself. Starting from the
    // seat in each frame keeps the advance from adding up.
    const place = effect.current.position.set(seat.x, explosionHeight, seat.z);
    place.add(towardsCamera.subVectors(camera.position, place).setLength(explosionAdvance));
  }, frameOrder.environment);

  return (
    <group ref={effect} visible={seat !== undefined}>
      <EffectClipRenderer clip={explosionEffect} time={time} onTextureLoadError={countFailure} />
    </group>
  );
}
