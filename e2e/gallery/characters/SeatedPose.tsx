/*
 * Seats a character at a table and, on each frame, puts its gun either in its right hand or on the
 * table. The last pose is undone, the animation mixer advances, and the new pose goes on top; only
 * then is the gun placed. The muzzle, which belongs to the caller, comes last because it follows
 * from the gun's final place.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { type Group, MathUtils, type Object3D, Quaternion } from 'three';
import {
  attachGunGrip,
  createTableGunGrip,
  getMuzzleWorldPosition,
  placeGunInHand,
  restGunOnTable,
} from '#board-kit/rig/gunGrip.ts';
import { createUpperBodyPose, gunReachCurve } from '#board-kit/rig/upperBodyPose.ts';
import { Furniture } from './Furniture.tsx';
import { barrelTurn, Gun } from './Gun.tsx';
import { type CharacterView, takingTime } from './view.ts';

const surfaceHeight = 0.79;
/**
 * Matches IdleGun, PickUpGun, Shoot or PeekShell, but not plain Idle.
 */
const gunClips = /gun$|^shoot|^peek/i;
/** In all other clips the game lets the arms move as the clip does. */
const restingClips = /^idle/i;

interface SeatedPoseProps {
  character: Object3D;
  /** Updates the animation mixer; the pose must be removed before and applied after it. */
  animate: (seconds: number) => void;
  view: CharacterView;
  /** Kept at the tip of the gun. */
  muzzle: RefObject<Object3D | null>;
}

/** Poses a character and its gun as the table arena does. */
export function SeatedPose({ character, animate, view, muzzle }: SeatedPoseProps) {
  const place = useRef<Group>(null);
  const gun = useRef<Group>(null);
  const time = useRef(0);
  const tableGrip = useMemo(() => createTableGunGrip(1), []);
  // Without a right hand bone there is no grip, and the frame callback then returns before it
  // advances the clip.
  const { pose, grip } = useMemo(() => {
    const [hand, chest, head] = ['hand_right', 'chest', 'head'].map((name) =>
      character.getObjectByName(name),
    );
    const grip = hand && attachGunGrip(hand);
    return { pose: createUpperBodyPose(character, head, chest, grip), grip };
  }, [character]);
  // Takes the grip off the old hand when the character changes or the component unmounts.
  useEffect(() => () => void grip?.removeFromParent(), [grip]);

  // The priority of -1 runs this before callbacks of default priority, and unlike a positive one
  // it leaves automatic rendering on.
  useFrame((_, seconds) => {
    if (!place.current || !gun.current || !grip) return;
    pose.restoreAnimation();
    animate(seconds);
    time.current += seconds / takingTime;
    const progress = view.moment ?? MathUtils.pingpong(time.current, 1);
    const isTaking = view.pose === 'take';
    const isInspecting = view.pose === 'inspect';
    const isGunClip = gunClips.test(view.clip);
    const isResting = view.pose !== 'none' && restingClips.test(view.clip);
    const { reach, lift, emptyHandWeight } = gunReachCurve(isTaking ? progress : Number(isGunClip));
    pose.apply({
      body: character.parent,
      tableGrip,
      surfaceY: surfaceHeight,
      yaw: 0,
      headWeight: isInspecting ? 1 : 0.36 * reach,
      leftWeight: isResting ? 1 : 0,
      rightWeight: isResting && !isInspecting ? emptyHandWeight : 0,
      raisedHandsWeight: view.pose === 'raised' ? 1 : 0,
      reach,
      lift,
      inspectGun: isInspecting ? 1 : 0,
    });
    // When the taking plays by itself, the gun is in the hand from 0.55 to 1.65 seconds of each
    // 2.2-second round trip.
    const holdsGun = isInspecting || (isTaking ? progress >= 0.5 : isGunClip);
    if (holdsGun) placeGunInHand(gun.current, grip, place.current, 1);
    else restGunOnTable(gun.current, place.current, 1);
    if (!muzzle.current) return;
    getMuzzleWorldPosition(gun.current, muzzle.current.position);
    // World values go into local fields, so the muzzle's parent must have no transform of its own.
    gun.current.getWorldQuaternion(muzzle.current.quaternion).multiply(alongBarrel);
  }, -1);
  return (
    <>
      <Furniture surfaceHeight={surfaceHeight} />
      <group position-y={surfaceHeight + 0.06} rotation-y={-1.37} ref={place}>
        <primitive object={tableGrip} />
        <Gun ref={gun} />
      </group>
    </>
  );
}

const alongBarrel = new Quaternion(0, Math.sin(barrelTurn / 2), 0, Math.cos(barrelTurn / 2));
