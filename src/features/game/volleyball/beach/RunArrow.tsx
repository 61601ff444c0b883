/*
 * Puts a swinging arrow on the sand beside the user's player, pointing to where the ball will
 * land. Each frame hides it first and shows it again only if a landing is known, the user is the
 * nearest of those on that half, and he still has some way to go. The landing comes from
 * `useLanding`, the players from the snapshot buffer.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { DoubleSide, type Mesh, type MeshBasicMaterial, Shape, ShapeGeometry } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import type { SnapshotBuffer } from '#board-kit/realtime/snapshotBuffer.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { OwnRunner } from '../ownRunner.ts';
import { markColors } from '../volleyballGame.ts';
import { useLanding } from './useLanding.ts';

/** From the player, in units. */
const distanceOfArrow = 0.95;
/** Nearer balls need no arrow. */
const nearEnough = 1.3;

/** Lies in the xz plane and points to +z. */
function createArrow() {
  const shape = new Shape();
  shape.moveTo(0, 0.3);
  shape.lineTo(0.34, -0.08);
  shape.lineTo(0.34, -0.3);
  shape.lineTo(0, 0.06);
  shape.lineTo(-0.34, -0.3);
  shape.lineTo(-0.34, -0.08);
  // The shape is drawn upright with its tip at +y; the quarter turn brings the tip to +z. Its
  // front then faces down, which is why the material is double-sided.
  return new ShapeGeometry(shape).rotateX(Math.PI / 2);
}

interface RunArrowProps {
  playback: SnapshotBuffer;
  own: OwnRunner;
  playerId: UserId;
}

/**
 * Shows the user where to run: on a narrow screen the ball often comes down outside the picture. Only for the player of
 * his team who is nearest to it.
 */
export function RunArrow({ playback, own, playerId }: RunArrowProps) {
  const arrow = useRef<Mesh>(null);
  const material = useRef<MeshBasicMaterial>(null);
  const expected = useLanding(playback);
  const geometry = useMemo(createArrow, []);
  useEffect(() => () => geometry.dispose(), [geometry]);

  useFrame(({ clock }) => {
    if (!arrow.current) return;
    arrow.current.visible = false;
    const landing = expected.current;
    if (!landing) return;
    const wayOf = ({ x, z }: { x: number; z: number }) => Math.hypot(landing.x - x, landing.z - z);
    // The user's own pose comes from `own` where there is one, as his player is drawn there and
    // not at the buffered place.
    const team = playback
      .sampleRemote(playback.renderTime)
      .map((pose) => (pose.id === playerId ? (own.pose ?? pose) : pose))
      .filter(({ x }) => x < 0 === landing.x < 0)
      .sort((a, b) => wayOf(a) - wayOf(b));
    const [nearest] = team;
    if (nearest?.id !== playerId || wayOf(nearest) < nearEnough) return;
    // Measured from +z, where the arrow points unturned. A landing straight along +x gives a
    // quarter turn, and the sine and cosine below then move the arrow along +x.
    const yaw = Math.atan2(landing.x - nearest.x, landing.z - nearest.z);
    // Swings between 0.83 and 1.07 units from the player, nearly twice a second.
    const reach = distanceOfArrow + 0.12 * Math.sin(clock.elapsedTime * 12);
    arrow.current.visible = true;
    arrow.current.position.set(nearest.x + Math.sin(yaw) * reach, 0.05, nearest.z + Math.cos(yaw) * reach);
    arrow.current.rotation.y = yaw;
    material.current?.color.set(markColors[landing.x < 0 ? 0 : 1]);
  }, frameOrder.environment);

  return (
    <mesh ref={arrow} geometry={geometry} visible={false}>
      <meshBasicMaterial ref={material} depthWrite={false} side={DoubleSide} transparent />
    </mesh>
  );
}
