import {
  AnimationClip,
  Bone,
  BufferAttribute,
  type BufferGeometry,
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
import { facialBones } from '../skeleton/boneNames.ts';
import { resetBonesToRest } from '../skeleton/bonePose.ts';
import { fileNameOf, nodeNameOf } from '../skeleton/bones.ts';
import {
  addInfluence,
  type Influence,
  readInfluences,
  slotsPerVertex,
  writeInfluences,
} from '../skinning/influences.ts';
import { posedGeometry } from '../skinning/posedGeometry.ts';
import { editableSkinSlots, isWeighted } from '../skinning/skinSlots.ts';
import { type BoneNode, viewerState } from '../state.ts';

/** For canonical names: bones that the games' characters do without. */
const isExportExcludedBone = (name: string): boolean => /^root\s*\d*$/.test(name) || facialBones.has(name);

const framesPerSecond = 30;

const withBlanks = (name: string) => name.replace(/_/g, ' ').trim();

const exportBoneName = (bone: BoneNode): string => withBlanks(nodeNameOf(bone)).replace(/\s+/g, ' ');

/** The name that the source file gives the mesh or a node around it. */
function exportMeshName(mesh: Mesh): string {
  const source: unknown = mesh.userData.srcMesh;
  let node = (source ?? mesh) as Object3D | null;
  for (; node && node !== viewerState.model; node = node.parent) {
    const name = fileNameOf(node);
    if (name) return withBlanks(name);
  }
  return (mesh.name || 'mesh').replace(/ \[auto-skin\]$/, '').replace(/_/g, ' ');
}

export interface ExportRig {
  exportScene: Scene;
  bones: Bone[];
  meshes: SkinnedMesh[];
  /** Records a motion as a clip of the new bones. */
  sample: (name: string, duration: number, pose: (seconds: number) => void) => AnimationClip;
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

  /** Index of the new bone that takes over a bone's vertices; 0 if none of its ancestors is exported. */
  const placeFor = (bone: BoneNode | null): number => {
    const stand = keptStand(bone);
    return stand ? places.get(stand)! : 0;
  };

  /** The bone under which a mesh without weights hangs. */
  function carrierOf(mesh: Mesh): number {
    let node = mesh.parent;
    while (node && !(boneInfo.has(node) && keptStand(node))) node = node.parent;
    return placeFor(node);
  }

  function bindToNewBones(mesh: Mesh, geometry: BufferGeometry) {
    const { count } = geometry.getAttribute('position');
    const indices = new Uint16Array(count * slotsPerVertex);
    const weights = new Float32Array(count * slotsPerVertex);
    const own = isWeighted(mesh) ? editableSkinSlots(mesh.geometry) : null;
    const newPlaces = isWeighted(mesh) ? mesh.skeleton.bones.map(placeFor) : [];
    const carrier = own ? 0 : carrierOf(mesh);
    for (let start = 0; start < indices.length; start += slotsPerVertex) {
      const influences: Influence[] = [];
      for (const { bone, weight } of own ? readInfluences(own.indices, own.weights, start) : []) {
        addInfluence(influences, newPlaces[bone] ?? 0, weight);
      }
      if (influences.length === 0) addInfluence(influences, carrier, 1);
      writeInfluences(influences, indices, weights, start);
    }
    geometry.setAttribute('skinIndex', new BufferAttribute(indices, slotsPerVertex));
    geometry.setAttribute('skinWeight', new BufferAttribute(weights, slotsPerVertex));
  }

  function rebuildGeometry(mesh: Mesh): BufferGeometry {
    const geometry = posedGeometry(mesh).applyMatrix4(toModel);
    for (const name of Object.keys(geometry.attributes)) {
      if (name === 'tangent' || name.startsWith('color')) geometry.deleteAttribute(name);
    }
    bindToNewBones(mesh, geometry);
    return geometry;
  }

  const materials = new Map<Material, Material>();
  const copyMaterial = (material: Material) => {
    const copy = materials.get(material) ?? material.clone();
    materials.set(material, copy);
    return copy;
  };
  const newMeshes = meshes.map((mesh) => {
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

  function sample(name: string, duration: number, pose: (seconds: number) => void): AnimationClip {
    const frames = Math.max(2, Math.round(duration * framesPerSecond) + 1);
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
        // q and -q are the same rotation, but players may interpolate between them the long way round.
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

  return { exportScene, bones: newBones, meshes: newMeshes, sample };
}
