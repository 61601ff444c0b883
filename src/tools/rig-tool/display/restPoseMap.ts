import { type Object3D, Quaternion, Vector3 } from 'three';
import type { BoneNode, RestRecord } from '../state.ts';

/** Takes the current world pose of the nodes as their rest pose. */
export function restPoseMap(root: Object3D, nodes: readonly BoneNode[]): Map<BoneNode, RestRecord> {
  root.updateWorldMatrix(true, true);
  return new Map(
    nodes.map((node) => {
      const rest = { restWorldPos: new Vector3(), restWorldQ: new Quaternion() };
      node.matrixWorld.decompose(rest.restWorldPos, rest.restWorldQ, new Vector3());
      return [node, rest];
    }),
  );
}
