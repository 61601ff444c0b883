/*
 * Turns a rigid mesh into a skinned one that moves with the skeleton of an existing body. The
 * nodes are mapped to base bones first; each vertex is then moved onto the base body, weighted by
 * its distance to the bones and stored in the base mesh's coordinates. Only after all this does
 * the new mesh take the base's place in the scene, so a result of null leaves the base as it was.
 */
import { BufferAttribute, Line3, type Material, type Mesh, type Object3D, SkinnedMesh, Vector3 } from 'three';
import { cloneMaterialWithPatch } from '../materials/materialPatch.ts';
import { autoSkinChildMap, type MappedBone, mapSkinToBaseBones } from './autoSkinBones.ts';
import { assignVertexWeights, type BoneCapsule, createCapsule } from './autoSkinWeights.ts';
import { compactBoneName } from './boneNames.ts';
import { madeForCharacter } from './cloneModel.ts';

/** With fewer mapped bones some limbs would not move. */
const fewestMappedBones = 8;

/**
 * Each capsule runs from a bone's head to that of its child. A bone without a mapped child, such
 * as the head, gets a short axis of 0.05 in the direction from pelvis to head.
 */
function capsulesOf(bones: readonly MappedBone[]): BoneCapsule[] {
  const heads = new Map(bones.map(({ name, targetHead }) => [compactBoneName(name), targetHead]));
  const pelvis = heads.get('pelvis');
  const head = heads.get('head');
  const step = pelvis && head ? head.clone().sub(pelvis).setLength(0.05) : new Vector3(0, 0.05, 0);
  return bones.map(({ name, index, targetHead }) => {
    const childName = autoSkinChildMap.get(compactBoneName(name));
    const child = childName && heads.get(compactBoneName(childName));
    return createCapsule(name, index, new Line3(targetHead, child || targetHead.clone().add(step)));
  });
}

/** Binds an unskinned mesh to the base's skeleton and replaces the base's body by it; null when they do not match. */
export function autoSkinMesh(baseMesh: SkinnedMesh, skinMesh: Mesh, skinRoot: Object3D): SkinnedMesh | null {
  const { bones, align } = mapSkinToBaseBones(baseMesh, skinRoot);
  const { parent } = baseMesh;
  const places = skinMesh.geometry.getAttribute('position');
  if (bones.length < fewestMappedBones || !align || !parent || !places) return null;

  const capsules = capsulesOf(bones);
  const positions = new Float32Array(places.count * 3);
  // Slots that find no bone stay 0 and have no influence.
  const boneIndices = new Uint16Array(places.count * 4);
  const weights = new Float32Array(places.count * 4);
  const point = new Vector3();
  baseMesh.updateWorldMatrix(true, false);
  for (let vertex = 0; vertex < places.count; vertex += 1) {
    // The capsules are in world coordinates, so the weights must be assigned before `worldToLocal`
    // changes the point.
    align(skinMesh.localToWorld(point.fromBufferAttribute(places, vertex)));
    assignVertexWeights(point, capsules, boneIndices, weights, vertex);
    baseMesh.worldToLocal(point).toArray(positions, vertex * 3);
  }
  const geometry = skinMesh.geometry.clone();
  geometry.setAttribute('position', new BufferAttribute(positions, 3));
  geometry.setAttribute('skinIndex', new BufferAttribute(boneIndices, 4));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
  // The copied normals belong to the mesh's former position and rotation.
  geometry.computeVertexNormals();
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();

  const { material } = skinMesh;
  const ownMaterial: Material | Material[] = Array.isArray(material)
    ? material.map(cloneMaterialWithPatch)
    : cloneMaterialWithPatch(material);
  const mesh = new SkinnedMesh(geometry, ownMaterial);
  mesh.name = skinMesh.name || 'skin';
  geometry.userData[madeForCharacter] = true;
  mesh.castShadow = true;
  mesh.receiveShadow = true;
  mesh.frustumCulled = false;
  // The vertices were stored in the base mesh's coordinates, so the new mesh needs the same
  // transform and bind matrix; otherwise the body would be displaced from its bones.
  mesh.position.copy(baseMesh.position);
  mesh.quaternion.copy(baseMesh.quaternion);
  mesh.scale.copy(baseMesh.scale);
  mesh.bind(baseMesh.skeleton, baseMesh.bindMatrix);
  mesh.normalizeSkinWeights();
  parent.remove(baseMesh);
  parent.add(mesh);
  return mesh;
}
