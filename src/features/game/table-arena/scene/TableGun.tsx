/*
 * Places the gun in every frame, either in the holder's hand or on its cushion, and publishes
 * where its muzzle is. One frame callback turns the resting place smoothly towards `restSeat`; the
 * other poses the gun and then writes `parts.muzzle`, from which ShotEffects takes the place of
 * the flash. The holder is read from a reference, so the gun changes hands without waiting for a
 * render.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useMemo, useRef } from 'react';
import { type Group, Mesh, Quaternion, Vector3 } from 'three';
import { dampAngle } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { getMuzzleWorldPosition, placeGunInHand, restGunOnTable } from '#board-kit/rig/gunGrip.ts';
import { tableArenaGunModelUrl } from '#board-kit/rig/skinModels.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import type { SceneParts } from './sceneParts.ts';
import { seatFacingYaw } from './seats.ts';

/** Height of the cushion under the gun. */
const cushionHeight = 0.055;
const gunHeight = 0.06;
/** Turns the gun's handle to the hand of the player it lies before. */
const handleTurn = -1.37;
/** Direction of the barrel in the gun's model. */
const alongBarrel = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), Math.atan2(0.516, 0.857));

interface TableGunProps {
  surfaceHeight: number;
  holder: RefObject<UserId | null>;
  /** The player towards whom the gun on the table is turned. */
  restSeat: TableArenaSeat;
  shadows: boolean;
  parts: SceneParts;
}

/** The revolver: on its cushion in the middle of the table, or in a hand. */
export function TableGun({ surfaceHeight, holder, restSeat, shadows, parts }: TableGunProps) {
  const { scene } = useMediaGltf(tableArenaGunModelUrl);
  const place = useRef<Group>(null);
  const restYaw = seatFacingYaw(restSeat) + handleTurn;
  // The group gets only the first angle as a prop. With `restYaw` there, React would set each new
  // angle at once and the damped turn would never be seen.
  const firstYaw = useRef(restYaw);
  // The copy has its own shadow flags and place in the scene, but shares geometry and materials
  // with the loaded model, so changing a material here would change it there too.
  const gun = useMemo(() => {
    const copy = scene.clone();
    copy.traverse((part) => {
      part.castShadow = shadows && part instanceof Mesh;
    });
    return copy;
  }, [scene, shadows]);

  useFrame((_, seconds) => {
    if (place.current) place.current.rotation.y = dampAngle(place.current.rotation.y, restYaw, 14, seconds);
  }, frameOrder.scene);

  useFrame(() => {
    const held = parts.gun.current;
    if (!held || !place.current) return;
    // Without a holder, or while the holder's bones are not registered, there is no grip and the
    // gun lies on the table.
    const grip = holder.current ? parts.bones.get(holder.current)?.gunGrip : undefined;
    if (grip) placeGunInHand(held, grip, place.current, 1);
    else restGunOnTable(held, place.current, 1);
    // The gun has just been moved, so its matrix and those of its parents are brought up to date
    // before the muzzle is read. Its children are not updated.
    held.updateWorldMatrix(true, false);
    getMuzzleWorldPosition(held, parts.muzzle.position);
    // Multiplied from the right, the turn applies in the gun's own space: the z axis of the result
    // points along x 0.516 and z 0.857 of the model, which is the barrel.
    held.getWorldQuaternion(parts.muzzle.quaternion).multiply(alongBarrel);
  }, frameOrder.camera);

  // The invisible box is the touch target: `visible` false stops the drawing, but a three.js
  // raycaster still tests it. It belongs to the resting place and not to the gun, so it stays on
  // the table when the gun is lifted.
  return (
    <>
      <mesh position-y={surfaceHeight + cushionHeight / 2} castShadow={shadows} receiveShadow={shadows}>
        <cylinderGeometry args={[0.17, 0.185, cushionHeight, 40]} />
        <meshStandardMaterial color="#4a1226" roughness={0.95} />
      </mesh>
      <mesh position-y={surfaceHeight + 0.008} rotation-x={Math.PI / 2}>
        <torusGeometry args={[0.186, 0.009, 8, 40]} />
        <meshStandardMaterial color="#e8b64c" roughness={0.6} />
      </mesh>
      <group ref={place} position-y={surfaceHeight + gunHeight} rotation-y={firstYaw.current}>
        <primitive object={parts.tableGrip} />
        <group ref={parts.gun}>
          <primitive object={gun} />
        </group>
        <mesh ref={parts.gunTarget} position-y={0.05} visible={false}>
          <boxGeometry args={[0.46, 0.18, 0.3]} />
        </mesh>
      </group>
    </>
  );
}
