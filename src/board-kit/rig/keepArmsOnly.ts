/*
 * Cuts the skinned meshes of a character down to their arms and can restore them. The arm bones
 * decide which vertices count, and triangles lying wholly on such vertices go into a cloned
 * geometry with lengthened sleeves and fading materials. The originals are only set aside, so the
 * returned function can put them back.
 */
import type { Bone, BufferGeometry, Object3D, Skeleton } from 'three';
import { listBones, listSkinnedMeshes } from './cloneModel.ts';
import { lengthenSleeves } from './lengthenSleeves.ts';
import { fadeNearCamera } from './nearFade.ts';

const upperArmName = /(^|_)[lr]_upperarm$/i;

/** Marks each vertex whose skin weights are at least half on arm bones. */
function findArmVertices(geometry: BufferGeometry, { bones }: Skeleton, armBones: Set<Bone>): boolean[] {
  const indices = geometry.getAttribute('skinIndex');
  const weights = geometry.getAttribute('skinWeight');
  return Array.from({ length: indices.count }, (_, vertex) => {
    let share = 0;
    for (let place = 0; place < 4; place += 1) {
      const bone = bones[indices.getComponent(vertex, place)];
      if (bone && armBones.has(bone)) share += weights.getComponent(vertex, place);
    }
    return share >= 0.5;
  });
}

/**
 * Hides everything but the arms, and what of them is too near, for a first-person view. Returns a function that shows it
 * again.
 */
export function keepArmsOnly(character: Object3D): () => void {
  const upperArms = listBones(character).filter(({ name }) => upperArmName.test(name));
  // The list for an upper arm includes that bone itself, besides the bones below it.
  const armBones = new Set(upperArms.flatMap(listBones));
  const undos = listSkinnedMeshes(character).map((mesh) => {
    const whole = mesh.geometry;
    const isArm = findArmVertices(whole, mesh.skeleton, armBones);
    const corners = whole.index ? Array.from(whole.index.array) : Array.from(isArm.keys());
    const kept = corners.filter((_, place) => {
      // Triangles are kept or dropped whole: place 7 belongs to the corners 6, 7 and 8.
      const first = place - (place % 3);
      return [0, 1, 2].every((corner) => isArm[corners[first + corner] ?? -1]);
    });
    if (kept.length === corners.length) return () => {};
    // Lengthening the sleeves overwrites vertex attributes, which other characters may share.
    const arms = whole.clone();
    arms.setIndex(kept);
    lengthenSleeves(arms, mesh.skeleton, upperArms);
    mesh.geometry = arms;
    const { material } = mesh;
    const faded = [material].flat().map(fadeNearCamera);
    mesh.material = Array.isArray(material) ? faded : (faded[0] ?? material);
    return () => {
      mesh.geometry = whole;
      mesh.material = material;
      // The faded materials are not disposed of, as the next call uses them again.
      arms.dispose();
    };
  });
  return () => {
    for (const undo of undos) undo();
  };
}
