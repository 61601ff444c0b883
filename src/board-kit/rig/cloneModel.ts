import { type Bone, type Object3D, Skeleton, SkinnedMesh } from 'three';

export function listBones(root: Object3D): Bone[] {
  const bones: Bone[] = [];
  root.traverse((node) => {
    if (isBone(node)) bones.push(node);
  });
  return bones;
}

export const isBone = (node: Object3D | null | undefined): node is Bone => node != null && 'isBone' in node;

export function listSkinnedMeshes(root: Object3D): SkinnedMesh[] {
  const meshes: SkinnedMesh[] = [];
  root.traverse((node) => {
    if (node instanceof SkinnedMesh) meshes.push(node);
  });
  return meshes;
}

function listNodes(root: Object3D): Object3D[] {
  const nodes: Object3D[] = [];
  root.traverse((node) => nodes.push(node));
  return nodes;
}

/**
 * Clones a model with its own bones. Meshes that shared a skeleton still do, so that a character needs one bone
 * texture.
 */
export function cloneModel<Root extends Object3D>(source: Root): Root {
  const clone = source.clone();
  const clonedNodes = listNodes(clone);
  const copies = new Map(listNodes(source).map((node, i) => [node, clonedNodes[i]]));
  const skeletons = new Map<Skeleton, Skeleton>();
  for (const [original, copy] of copies) {
    if (!(original instanceof SkinnedMesh) || !(copy instanceof SkinnedMesh)) continue;
    const { skeleton } = original;
    let copied = skeletons.get(skeleton);
    if (!copied) {
      const bones = skeleton.bones.map((bone) => copies.get(bone)).filter(isBone);
      copied = new Skeleton(bones, skeleton.boneInverses);
      skeletons.set(skeleton, copied);
    }
    copy.bind(copied, original.bindMatrix);
  }
  return clone;
}

/** Key in `userData` of a geometry that only one character uses. */
export const madeForCharacter = 'madeForCharacter';

/** Releases the graphics memory of one character; models stay, as other characters use them. */
export function releaseCharacter(root: Object3D) {
  for (const { skeleton, geometry, material } of listSkinnedMeshes(root)) {
    skeleton.dispose();
    if (!geometry.userData[madeForCharacter]) continue;
    geometry.dispose();
    for (const own of [material].flat()) own.dispose();
  }
}
