import { Quaternion, Vector3 } from 'three';
import { type AnimationMode, type BodyFrame, type BoneNode, viewerState } from '../state.ts';
import { animationModes } from './animationModes.ts';

/** Pitch, yaw and roll around the body's axes, in radians. */
interface BodyTurn {
  p?: number;
  y?: number;
  r?: number;
}

interface BodyPose {
  /** Turn of the hips and everything below them. */
  H: BodyTurn;
  /** Offset of the hips forwards, upwards and to the right. */
  off: { f: number; u: number; s: number };
  /** By canonical name of the bone; its children turn with it. */
  bones: Map<string, BodyTurn>;
}

type MotionMode = Exclude<AnimationMode, 'wave'>;

/** 1: left, -1: right. */
const sides = [1, -1] as const;
const { sin, cos, abs, max, PI } = Math;

/** Angles of one side's limbs, by the names of its bones without the side. */
type Limbs = Record<string, BodyTurn>;

function withLimbs(torso: Record<string, BodyTurn>, limbsOf: (side: 1 | -1) => Limbs) {
  const bones = new Map(Object.entries(torso));
  for (const side of sides) {
    for (const [part, turn] of Object.entries(limbsOf(side))) {
      bones.set(`${side === 1 ? 'l' : 'r'} ${part}`, turn);
    }
  }
  return bones;
}

/** Both legs and arms take the same steps, half a cycle apart. */
const phaseOf = (cycle: number, side: 1 | -1) => (side === 1 ? cycle : cycle + PI);

const poses: Record<MotionMode, (time: number, a: number, body: BodyFrame) => BodyPose> = {
  walk(time, a, { height, armDrop }) {
    const d = (2 * PI * time) / animationModes.walk.period;
    return {
      H: { p: -0.03, y: -0.08 * sin(d) * a, r: 0.025 * sin(d) * a },
      off: { f: 0, u: height * (-0.012 + 0.01 * cos(2 * d)) * a, s: 0 },
      bones: withLimbs(
        {
          spine: { y: 0.04 * sin(d) * a },
          spine1: { p: -0.02, y: 0.1 * sin(d) * a },
          neck: { p: 0.02, y: -0.06 * sin(d) * a },
          head: { p: 0.01 },
        },
        (side) => {
          const phase = phaseOf(d, side);
          const swing = sin(phase);
          const thigh = (0.05 + 0.42 * swing) * a;
          const calf = -(0.1 + 0.8 * max(0, cos(phase + 0.35))) * a;
          return {
            thigh: { p: thigh },
            calf: { p: calf },
            foot: { p: -(thigh + calf) * 0.9 + 0.18 * swing * a },
            clavicle: { y: 0.04 * swing * side * a },
            upperarm: { p: -0.35 * swing * a, r: armDrop[side] },
            forearm: { p: (0.25 + 0.3 * max(0, -swing)) * a },
          };
        },
      ),
    };
  },

  run(time, a, { height, armDrop }) {
    const d = (2 * PI * time) / animationModes.run.period;
    return {
      H: { p: -0.18, y: -0.12 * sin(d) * a, r: 0.03 * sin(d) * a },
      off: { f: 0, u: height * (-0.035 + 0.03 * abs(sin(d))) * a, s: 0 },
      bones: withLimbs(
        {
          spine: { p: -0.05, y: 0.05 * sin(d) * a },
          spine1: { y: 0.18 * sin(d) * a },
          neck: { p: 0.12, y: -0.08 * sin(d) * a },
          head: { p: 0.06 },
        },
        (side) => {
          const phase = phaseOf(d, side);
          const swing = sin(phase);
          const thigh = (0.2 + 0.7 * swing) * a;
          const calf = -(0.35 + 1.3 * max(0, cos(phase + 0.4))) * a;
          return {
            thigh: { p: thigh },
            calf: { p: calf },
            foot: { p: -(thigh + calf) * 0.7 + 0.25 * swing * a },
            clavicle: { y: 0.06 * swing * side * a },
            upperarm: { p: -0.7 * swing * a, r: armDrop[side] * 0.9 },
            forearm: { p: 1.2 + 0.25 * max(0, -swing) * a },
            hand: { p: -0.2 },
          };
        },
      ),
    };
  },

  sit(time, a, { thighLen, armDrop }) {
    const breath = sin(2 * PI * 0.25 * time) * a;
    const look = sin(2 * PI * 0.125 * time) * a;
    return {
      H: {},
      off: { f: 0, u: -thighLen * 0.97, s: 0 },
      bones: withLimbs(
        {
          spine: { p: 0.04 + 0.012 * breath },
          spine1: { p: 0.01 * breath },
          neck: { p: -0.04 },
          head: { p: 0.04 + 0.03 * breath, y: 0.3 * look },
        },
        (side) => ({
          thigh: { p: 1.5, y: 0.1 * side },
          calf: { p: -1.5 },
          foot: {},
          upperarm: { p: 0.5, r: armDrop[side] * 0.95 },
          forearm: { p: 0.9 },
          hand: { p: -0.2 },
        }),
      ),
    };
  },

  lie(time, a, { hipsHeight, height, armDrop }) {
    const breath = sin(2 * PI * 0.25 * time) * a;
    const look = sin(2 * PI * 0.125 * time) * a;
    return {
      H: { p: PI / 2 },
      off: { f: 0, u: -(hipsHeight - 0.08 * height), s: 0 },
      bones: withLimbs(
        {
          spine: { p: -0.01 * breath },
          spine1: { p: 0.025 * breath },
          neck: { p: -0.1 },
          head: { p: -0.1, y: 0.35 * look },
        },
        (side) => ({
          thigh: { p: 0.08, y: 0.06 * side },
          calf: { p: -0.15 },
          foot: { p: -0.35 },
          upperarm: { p: 0.05, r: armDrop[side] * 0.92 },
          forearm: { p: 0.3 },
        }),
      ),
    };
  },
};

/** Pose of a test motion at a time in seconds; neutral for "wave", which turns bones around their own axes. */
export function buildProceduralPose(mode: AnimationMode, time: number, amplitude: number): BodyPose {
  const { body } = viewerState;
  if (!body || mode === 'wave') return { H: {}, off: { f: 0, u: 0, s: 0 }, bones: new Map() };
  return poses[mode](time, amplitude, body);
}

const axisTurn = new Quaternion();

/** Rotation by the angles around the body's axes: roll first, yaw last. */
function bodyAxisRotation({ p = 0, y = 0, r = 0 }: BodyTurn, target = new Quaternion()): Quaternion {
  const { up, right, fwd } = viewerState.body!;
  return target
    .setFromAxisAngle(up, y)
    .multiply(axisTurn.setFromAxisAngle(right, p))
    .multiply(axisTurn.setFromAxisAngle(fwd, r));
}

const place = new Vector3();
const turn = new Quaternion();

/** Poses the whole model; with a weight below 1 it moves only partly from its current pose. */
export function applyBodyPose(pose: BodyPose, weight: number) {
  const { bones, boneInfo, body } = viewerState;
  if (!body) return;
  const hipsTurn = bodyAxisRotation(pose.H);
  /** By bone: its turn in the body's axes since the rest pose, without and with that of the hips. */
  const turns = new Map<BoneNode, { own: Quaternion; world: Quaternion }>();
  for (const bone of bones) {
    const info = boneInfo.get(bone)!;
    const parent = info.parentBone && turns.get(info.parentBone);
    const own = new Quaternion();
    const world = new Quaternion();
    if (!info.aboveHips) {
      const angles = pose.bones.get(info.norm);
      if (angles) bodyAxisRotation(angles, own);
      if (parent) own.multiply(parent.own);
      world.copy(hipsTurn).multiply(own);
    }
    turns.set(bone, { own, world });

    turn.copy(info.parentWorldQ);
    if (parent) turn.premultiply(parent.world);
    turn.invert().multiply(world).multiply(info.restWorldQ);
    place.copy(info.restPos);
    if (bone === body.hips) {
      const { f, u, s } = pose.off;
      place.copy(info.restWorldPos).addScaledVector(body.fwd, f).addScaledVector(body.up, u);
      place.addScaledVector(body.right, s).applyMatrix4(info.parentInvRest);
    }
    if (weight >= 1) {
      bone.quaternion.copy(turn);
      bone.position.copy(place);
    } else {
      bone.quaternion.slerp(turn, weight);
      bone.position.lerp(place, weight);
    }
  }
}

const ownAxes = { x: new Vector3(1, 0, 0), y: new Vector3(0, 1, 0), z: new Vector3(0, 0, 1) };

export type BoneAxis = keyof typeof ownAxes;

/** Turns a bone from its rest pose around one of its own axes. */
export function setWaveRotation(bone: BoneNode, axis: BoneAxis, angle: number) {
  bone.quaternion
    .copy(viewerState.boneInfo.get(bone)!.rest)
    .multiply(turn.setFromAxisAngle(ownAxes[axis], angle));
}
