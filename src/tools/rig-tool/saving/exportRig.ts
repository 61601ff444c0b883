/*
 * Builds a fresh skinned scene from the shown model. The model is put in its rest pose and a
 * reduced skeleton is copied from it; each source mesh then becomes a new SkinnedMesh, with its
 * vertices in the model's space and its weights moved to the new bones. The meshes share one
 * skeleton, and the returned sample function records motions for the same bones. The shown model
 * is left at rest, so a caller that wants its former pose back must keep it beforehand.
 */
import {
  BufferAttribute,
  type BufferGeometry,
  type Material,
  type Matrix4,
  type Mesh,
  type Object3D,
  Scene,
  Skeleton,
  SkinnedMesh,
} from 'three';
import { resetBonesToRest } from '../skeleton/bonePose.ts';
import { fileNameOf } from '../skeleton/bones.ts';
import {
  addInfluence,
  type Influence,
  readInfluences,
  slotsPerVertex,
  writeInfluences,
} from '../skinning/influences.ts';
import { posedGeometry } from '../skinning/posedGeometry.ts';
import { editableSkinSlots, isWeighted, type SkinSlots } from '../skinning/skinSlots.ts';
import { viewerState } from '../state.ts';
import { buildExportSkeleton, type ExportSkeleton } from './exportSkeleton.ts';

/** The name that the source file gives the mesh or a node around it. */
function exportMeshName(mesh: Mesh): string {
  // The search starts at the mesh that srcMesh points to, if there is one, and climbs until a node
  // has a file name; the model's own name does not count.
  const source: unknown = mesh.userData.srcMesh;
  let node = (source ?? mesh) as Object3D | null;
  while (node && node !== viewerState.model && !fileNameOf(node)) node = node.parent;
  const fileName = node && node !== viewerState.model ? fileNameOf(node) : '';
  return (fileName || mesh.name.replace(/ \[auto-skin\]$/, '') || 'mesh').replace(/_/g, ' ').trim();
}

/** Index of the new bone under which a mesh without weights hangs. */
function carrierOf(mesh: Mesh, { indexFor }: ExportSkeleton): number {
  let node = mesh.parent;
  // indexFor climbs through bones by itself, so this loop passes the nodes that lead to no
  // exported bone. If the parents run out, the index becomes 0, the first exported bone.
  while (node && indexFor(node) < 0) node = node.parent;
  return Math.max(indexFor(node), 0);
}

/** Moves the weights of a mesh to the new bones. */
function exportSlots(mesh: Mesh, skeleton: ExportSkeleton): SkinSlots {
  const { count } = mesh.geometry.getAttribute('position');
  const indices = new Uint16Array(count * slotsPerVertex);
  const weights = new Float32Array(count * slotsPerVertex);
  if (!isWeighted(mesh)) {
    const carrier = carrierOf(mesh, skeleton);
    for (let start = 0; start < indices.length; start += slotsPerVertex) {
      indices[start] = carrier;
      weights[start] = 1;
    }
    return { indices, weights };
  }
  const own = editableSkinSlots(mesh.geometry);
  // A bone that is left out hands its weights to its nearest exported ancestor, or to bone 0
  // without one.
  const newIndices = mesh.skeleton.bones.map((bone) => Math.max(skeleton.indexFor(bone), 0));
  for (let start = 0; start < indices.length; start += slotsPerVertex) {
    const influences: Influence[] = [];
    // Two old bones can land on the same new one, so the influences are gathered anew instead of
    // copied slot by slot.
    for (const { bone, weight } of readInfluences(own.indices, own.weights, start)) {
      addInfluence(influences, newIndices[bone] ?? 0, weight);
    }
    // A vertex with no weight at all would collapse to a point when skinned, so the first bone
    // takes it fully.
    if (influences.length === 0) addInfluence(influences, 0, 1);
    writeInfluences(influences, indices, weights, start);
  }
  return { indices, weights };
}

function exportGeometry(mesh: Mesh, skeleton: ExportSkeleton, toModel: Matrix4): BufferGeometry {
  const geometry = posedGeometry(mesh).applyMatrix4(toModel);
  for (const name of Object.keys(geometry.attributes)) {
    if (name === 'tangent' || name.startsWith('color')) geometry.deleteAttribute(name);
  }
  const { indices, weights } = exportSlots(mesh, skeleton);
  geometry.setAttribute('skinIndex', new BufferAttribute(indices, slotsPerVertex));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, slotsPerVertex));
  return geometry;
}

/** Builds a clean rig of the shown model in its rest pose: only bones of the body, and every mesh bound to them. */
export function buildExportRig() {
  const { meshes: sources, originalMaterials } = viewerState;
  const model = viewerState.model!;
  // The order matters: the bones go to rest, then the world matrices follow, and only then are
  // toModel and the new skeleton read from them.
  resetBonesToRest();
  model.updateWorldMatrix(true, true);
  const toModel = model.matrixWorld.clone().invert();
  const skeleton = buildExportSkeleton();

  // Holds one copy per source material, so meshes that share a material still share it in the
  // export.
  const materials = new Map<Material, Material>();
  const copyMaterial = (material: Material) => {
    const copy = materials.get(material) ?? material.clone();
    materials.set(material, copy);
    return copy;
  };
  const meshes = sources.map((mesh) => {
    const material = originalMaterials.get(mesh) ?? mesh.material;
    const copy = new SkinnedMesh(
      exportGeometry(mesh, skeleton, toModel),
      Array.isArray(material) ? material.map(copyMaterial) : copyMaterial(material),
    );
    copy.name = exportMeshName(mesh);
    return copy;
  });
  const exportScene = new Scene();
  exportScene.add(skeleton.rig.add(...meshes));
  // Skeleton derives its inverse bind matrices from the bones' world matrices, so these must be
  // current before it is created.
  exportScene.updateMatrixWorld(true);
  const newSkeleton = new Skeleton(skeleton.bones);
  for (const mesh of meshes) mesh.bind(newSkeleton, mesh.matrixWorld);
  return { exportScene, bones: skeleton.bones, meshes, sample: skeleton.sample };
}
