import { createRef, type RefObject } from 'react';
import { type Group, Object3D, Vector3 } from 'three';
import { createTableGunGrip } from '#board-kit/rig/gunGrip.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { SeatedBones } from './seatedBody.ts';

/** Parts of the scene that others follow in every frame. */
export interface SceneParts {
  /** By player id. */
  bones: Map<UserId, SeatedBones>;
  gun: RefObject<Object3D | null>;
  /** Larger than the gun, for fingers. */
  gunTarget: RefObject<Object3D | null>;
  /** The point at which the gun on the table is taken. */
  tableGrip: Object3D;
  /** At the tip of the barrel, which points along its z axis; in world coordinates. */
  muzzle: Object3D;
  items: RefObject<Group | null>;
}

export const createSceneParts = (): SceneParts => ({
  bones: new Map(),
  gun: createRef(),
  gunTarget: createRef(),
  tableGrip: createTableGunGrip(1),
  muzzle: new Object3D(),
  items: createRef(),
});

const lostPart = new Vector3(0, 1.2, 0);

export function worldPositionOf(part: Object3D | null | undefined, out = new Vector3()): Vector3 {
  return part ? part.getWorldPosition(out) : out.copy(lostPart);
}
