import { type Bone, type Object3D, Quaternion, Vector3 } from 'three';
import { damp } from '#board-kit/damping.ts';
import { listBones } from '#board-kit/rig/cloneModel.ts';

interface ArmChain {
  bone: Bone;
  /** From the bone to the next joint, in the bone's space. */
  along: Vector3;
  /** Of the raised arm, in the character's space. */
  direction: Vector3;
  /** The animation's rotation, without the raised arm. */
  animated: Quaternion;
}

type ChainRow = [bone: string, joints: string[], direction: [x: number, y: number, z: number]];

/** The left side is at +x. The arms point outwards, past heads that are as wide as the shoulders. */
const chainRows: ChainRow[] = [
  ['lupperarm', ['lforearm'], [0.8, 1, 0.3]],
  ['lforearm', ['lhand'], [0.25, 1, 0.15]],
  ['rupperarm', ['rforearm'], [-0.8, 1, 0.3]],
  ['rforearm', ['handright', 'rhand'], [-0.25, 1, 0.15]],
];

/** A skin's bones have a prefix where the default body has one of the same name. */
const plainName = ({ name }: Bone) =>
  name
    .toLowerCase()
    .replace(/^skin_/, '')
    .replace(/[^a-z]/g, '');

function findChains(character: Object3D): ArmChain[] {
  const bones = new Map(listBones(character).map((bone) => [plainName(bone), bone]));
  return chainRows.flatMap(([boneName, jointNames, direction]) => {
    const bone = bones.get(boneName);
    const joint = jointNames.map((name) => bones.get(name)).find(Boolean);
    if (!bone?.parent || !joint) return [];
    return {
      bone,
      along: joint.position.clone().normalize(),
      direction: new Vector3(...direction).normalize(),
      animated: bone.quaternion.clone(),
    };
  });
}

const target = new Vector3();
const current = new Vector3();
const parentRotation = new Quaternion();
const aim = new Quaternion();

/** Raises the arms of a character in the air, on top of its animation. */
export class JumpArmPose {
  private readonly chains: ArmChain[];
  private weight = 0;

  constructor(character: Object3D) {
    this.chains = findChains(character);
  }

  /** Call it before the animation moves on. */
  restore() {
    if (this.weight === 0) return;
    for (const { animated, bone } of this.chains) bone.quaternion.copy(animated);
  }

  /** Call it after the animation has moved on. */
  update(rotation: Quaternion, isAirborne: boolean, seconds: number) {
    this.weight = damp(this.weight, isAirborne ? 1 : 0, isAirborne ? 26 : 18, seconds);
    if (this.weight < 0.001) {
      this.weight = 0;
      return;
    }
    for (const { along, animated, bone, direction } of this.chains) {
      if (!bone.parent) continue;
      animated.copy(bone.quaternion);
      bone.parent.getWorldQuaternion(parentRotation);
      target.copy(direction).applyQuaternion(rotation).applyQuaternion(parentRotation.invert());
      current.copy(along).applyQuaternion(animated);
      aim.setFromUnitVectors(current, target.normalize()).multiply(animated);
      bone.quaternion.slerp(aim, this.weight);
    }
  }
}
