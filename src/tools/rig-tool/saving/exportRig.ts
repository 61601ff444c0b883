import {
  AnimationClip,
  Bone,
  BufferAttribute,
  BufferGeometry,
  Group,
  type KeyframeTrack,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  Scene,
  Skeleton,
  SkinnedMesh,
  Vector3,
  VectorKeyframeTrack,
} from 'three';
import { isWeighted } from '../loading/skinReport.ts';
import { resetBonesToRest } from '../motion/stopAnimation.ts';
import { facialBones } from '../skeleton/boneNames.ts';
import { nodeNameOf } from '../skeleton/bones.ts';
import { type BoneNode, viewerState } from '../state.ts';

/** For canonical names: bones that the games' characters do without. */
export const isExportExcludedBone = (name: string): boolean =>
  /^root\s*\d*$/.test(name) || facialBones.has(name);

const withBlanks = (name: string) => name.replace(/_/g, ' ').trim();

const exportBoneName = (bone: BoneNode): string =>
  withBlanks(viewerState.origNames.get(bone) || nodeNameOf(bone)).replace(/\s+/g, ' ');

/** The name that the source file gives the mesh or a node around it. */
function exportMeshName(mesh: Mesh): string {
  const { model, origNames } = viewerState;
  const source: unknown = mesh.userData.srcMesh;
  let node = (source ?? mesh) as Object3D | null;
  for (; node && node !== model; node = node.parent) {
    const name = origNames.get(node);
    if (name) return withBlanks(name);
  }
  return (mesh.name || 'mesh').replace(/ \[auto-skin\]$/, '').replace(/_/g, ' ');
}

export interface ExportRig {
  exportScene: Scene;
  rig: Group;
  newBones: Bone[];
  meshes: SkinnedMesh[];
  /** Records a motion as a clip of the new bones. */
  sample: (name: string, duration: number, pose: (seconds: number) => void, fps?: number) => AnimationClip;
}

type Slot = readonly [bone: number, weight: number];

/** The four largest weights, which together are 1. */
function strongest(weights: ReadonlyMap<number, number>): Slot[] {
  const slots = [...weights].sort(([, a], [, b]) => b - a).slice(0, 4);
  const sum = slots.reduce((total, [, weight]) => total + weight, 0) || 1;
  return slots.map(([bone, weight]) => [bone, weight / sum]);
}

const isRebuilt = (name: string) =>
  ['position', 'normal', 'tangent', 'skinIndex', 'skinWeight'].includes(name) || name.startsWith('color');

/** Copies what does not depend on the pose. */
function copySurface(source: BufferGeometry): BufferGeometry {
  const geometry = new BufferGeometry();
  for (const [name, attribute] of Object.entries(source.attributes)) {
    if (!isRebuilt(name)) geometry.setAttribute(name, attribute.clone());
  }
  if (source.index) geometry.setIndex(source.index.clone());
  for (const { start, count, materialIndex } of source.groups) geometry.addGroup(start, count, materialIndex);
  return geometry;
}

/** Builds a clean rig of the shown model in its rest pose: only bones of the body, and every mesh bound to them. */
export function buildExportRig(): ExportRig {
  const { bones, boneInfo, meshes, originalMaterials } = viewerState;
  const model = viewerState.model!;
  resetBonesToRest();
  model.updateWorldMatrix(true, true);
  const toModel = model.matrixWorld.clone().invert();

  const kept = bones.filter((bone) => !isExportExcludedBone(boneInfo.get(bone)!.norm));
  if (kept.length === 0) throw new Error('این مدل جز ریشه استخوانی ندارد که به خروجی برود.');
  const places = new Map(kept.map((bone, i) => [bone, i]));
  const keptStand = (bone: BoneNode | null): BoneNode | null => {
    let stand = bone;
    while (stand && !places.has(stand)) stand = boneInfo.get(stand)?.parentBone ?? null;
    return stand;
  };
  const keptParents = new Map(kept.map((bone) => [bone, keptStand(boneInfo.get(bone)!.parentBone)]));
  const local = new Matrix4();
  const localMatrixOf = (bone: BoneNode) => {
    const parent = keptParents.get(bone);
    return local
      .copy(parent ? parent.matrixWorld : model.matrixWorld)
      .invert()
      .multiply(bone.matrixWorld);
  };

  const rig = new Group();
  rig.name = 'rig';
  const newBones = kept.map((bone) => {
    const copy = new Bone();
    copy.name = exportBoneName(bone);
    localMatrixOf(bone).decompose(copy.position, copy.quaternion, copy.scale);
    return copy;
  });
  for (const [i, bone] of kept.entries()) {
    const parent = keptParents.get(bone);
    (parent ? newBones[places.get(parent)!]! : rig).add(newBones[i]!);
  }

  /** Weights of one vertex on the new bones. */
  function weightsOf(mesh: SkinnedMesh, vertex: number): Slot[] {
    const indices = mesh.geometry.getAttribute('skinIndex');
    const weights = mesh.geometry.getAttribute('skinWeight');
    const sums = new Map<number, number>();
    for (let slot = 0; slot < 4; slot += 1) {
      const weight = weights.getComponent(vertex, slot);
      if (weight <= 0) continue;
      const stand = keptStand(mesh.skeleton.bones[indices.getComponent(vertex, slot)] ?? null);
      const bone = stand ? places.get(stand)! : 0;
      sums.set(bone, (sums.get(bone) ?? 0) + weight);
    }
    return sums.size > 0 ? strongest(sums) : [[0, 1]];
  }

  /** The bone that carries a mesh without weights. */
  function carrierOf(mesh: Mesh): number {
    for (let node = mesh.parent; node; node = node.parent) {
      const stand = boneInfo.has(node) ? keptStand(node) : null;
      if (stand) return places.get(stand)!;
    }
    return 0;
  }

  function rebuildGeometry(mesh: Mesh): BufferGeometry {
    const source = mesh.geometry;
    const geometry = copySurface(source);
    const positions = source.getAttribute('position');
    const normals = source.getAttribute('normal');
    const { count } = positions;
    const newPositions = new Float32Array(count * 3);
    const newNormals = new Float32Array(normals ? count * 3 : 0);
    const indices = new Uint16Array(count * 4);
    const weights = new Float32Array(count * 4);
    const meshToModel = toModel.clone().multiply(mesh.matrixWorld);
    const weighted = isWeighted(mesh) ? mesh : null;
    const carrier: Slot[] = [[carrierOf(mesh), 1]];
    const skinWeights = source.getAttribute('skinWeight');
    const point = new Vector3();
    const normal = new Vector3();
    for (let vertex = 0; vertex < count; vertex += 1) {
      point.fromBufferAttribute(positions, vertex);
      if (normals) normal.fromBufferAttribute(normals, vertex);
      const isBound =
        weighted &&
        [0, 1, 2, 3].reduce((sum, slot) => sum + Math.abs(skinWeights.getComponent(vertex, slot)), 0) > 1e-6;
      if (isBound) weighted.applyBoneTransform(vertex, point);
      point.applyMatrix4(meshToModel).toArray(newPositions, vertex * 3);
      if (normals) {
        normal.transformDirection(meshToModel);
        if (normal.lengthSq() === 0) normal.set(0, 1, 0);
        normal.toArray(newNormals, vertex * 3);
      }
      for (const [slot, [bone, weight]] of (weighted ? weightsOf(weighted, vertex) : carrier).entries()) {
        indices[vertex * 4 + slot] = bone;
        weights[vertex * 4 + slot] = weight;
      }
    }
    geometry.setAttribute('position', new BufferAttribute(newPositions, 3));
    if (normals) geometry.setAttribute('normal', new BufferAttribute(newNormals, 3));
    geometry.setAttribute('skinIndex', new BufferAttribute(indices, 4));
    geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
    geometry.computeBoundingBox();
    geometry.computeBoundingSphere();
    return geometry;
  }

  const materials = new Map<Material, Material>();
  const copyMaterial = (material: Material) => {
    const copy = materials.get(material) ?? material.clone();
    materials.set(material, copy);
    return copy;
  };
  const newMeshes = meshes
    .filter((mesh) => mesh.geometry.getAttribute('position'))
    .map((mesh) => {
      const material = originalMaterials.get(mesh) ?? mesh.material;
      const copy = new SkinnedMesh(
        rebuildGeometry(mesh),
        Array.isArray(material) ? material.map(copyMaterial) : copyMaterial(material),
      );
      copy.name = exportMeshName(mesh);
      rig.add(copy);
      return copy;
    });
  const exportScene = new Scene();
  exportScene.add(rig);
  exportScene.updateMatrixWorld(true);
  const skeleton = new Skeleton(newBones);
  for (const mesh of newMeshes) mesh.bind(skeleton, mesh.matrixWorld);

  function sample(name: string, duration: number, pose: (seconds: number) => void, fps = 30): AnimationClip {
    const frames = Math.max(2, Math.round(duration * fps) + 1);
    const times = Array.from({ length: frames }, (_, frame) => (frame / (frames - 1)) * duration);
    const rotations = kept.map(() => new Float32Array(frames * 4));
    const travel = new Float32Array(frames * 3);
    const place = new Vector3();
    const turn = new Quaternion();
    const last = kept.map(() => new Quaternion());
    const size = new Vector3();
    for (const [frame, time] of times.entries()) {
      resetBonesToRest();
      pose(time);
      model.updateMatrixWorld(true);
      for (const [i, bone] of kept.entries()) {
        localMatrixOf(bone).decompose(place, turn, size);
        // Both signs are the same rotation; players blend between neighbours of the same sign.
        if (frame > 0 && turn.dot(last[i]!) < 0) turn.set(-turn.x, -turn.y, -turn.z, -turn.w);
        last[i]!.copy(turn);
        turn.toArray(rotations[i]!, frame * 4);
        if (i === 0) place.toArray(travel, frame * 3);
      }
    }
    const tracks: KeyframeTrack[] = newBones.map(
      (bone, i) => new QuaternionKeyframeTrack(`${bone.uuid}.quaternion`, times, rotations[i]!),
    );
    tracks.push(new VectorKeyframeTrack(`${newBones[0]!.uuid}.position`, times, travel));
    return new AnimationClip(name, duration, tracks);
  }

  return { exportScene, rig, newBones, meshes: newMeshes, sample };
}
