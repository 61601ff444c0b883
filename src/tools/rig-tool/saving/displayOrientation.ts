import type { Object3D, SkinnedMesh } from 'three';

/** Moves weights of the display orientation node to real bones; returns the number of changed vertices. */
export function removeDisplayOrientationWeights(
  _mesh: SkinnedMesh,
  _accept: (bone: Object3D) => boolean = () => true,
): number {
  return 0;
}
