/*
 * Converts galaxy skins below a node to GalaxyProjectionMaterial, judging each mesh by the role in
 * its material's extras. A material already marked as combined is copied into the new class. For a
 * body, a matching bandage is sought among its siblings; the merged material then takes the
 * bandage's picture as its map and the body's picture as its emissiveMap. Textures and extras must
 * be in place before the camera-facing slots are set, because setCameraFacingSlot ignores a slot
 * without a texture.
 */
import {
  type BufferAttribute,
  type InterleavedBufferAttribute,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
} from 'three';
import { GalaxyProjectionMaterial } from './GalaxyProjectionMaterial.ts';
import {
  isCameraFacingSlot,
  readGalaxyRole,
  readSway,
  writeCombinedGalaxy,
  writeSways,
} from './materialExtras.ts';
import { setCameraFacingSlot } from './materialPatch.ts';
import { pictureAspect } from './textureSlots.ts';

type Attribute = BufferAttribute | InterleavedBufferAttribute;

function isSameAttribute(one: Attribute | undefined, other: Attribute | undefined): boolean {
  // Also true when neither geometry has the attribute, since both sides are then undefined.
  if (one === other) return true;
  if (one?.count !== other?.count || one?.itemSize !== other?.itemSize) return false;
  if (!one || !other) return false;
  for (let entry = 0; entry < one.count; entry += 1) {
    for (let part = 0; part < one.itemSize; part += 1) {
      if (one.getComponent(entry, part) !== other.getComponent(entry, part)) return false;
    }
  }
  return true;
}

function findBandage(body: SkinnedMesh): SkinnedMesh<typeof body.geometry, MeshStandardMaterial> | undefined {
  // The merged material is drawn with the body's geometry alone, so the bandage must share its
  // skeleton and index and have equal texture coordinates. A node with children is refused because
  // removing it would remove them too.
  const isBandage = (node: Object3D): node is SkinnedMesh<typeof body.geometry, MeshStandardMaterial> =>
    node !== body &&
    node instanceof SkinnedMesh &&
    node.material instanceof MeshStandardMaterial &&
    readGalaxyRole(node.material) === 'bandage' &&
    node.skeleton === body.skeleton &&
    node.children.length === 0 &&
    node.geometry.index === body.geometry.index &&
    isSameAttribute(node.geometry.getAttribute('uv'), body.geometry.getAttribute('uv'));
  return body.parent?.children.find(isBandage);
}

/** Renders a galaxy body and the bandage around it with one material, so that the bandage's own mesh can be removed. */
function mergeBandage(body: SkinnedMesh, material: MeshStandardMaterial): SkinnedMesh | null {
  // A body whose extras do not mention camera-facing textures counts as facing the camera.
  const isBodyFacing = isCameraFacingSlot(material, 'map', true);
  const bandage = findBandage(body);
  const aspect = pictureAspect(material.map);
  if (!bandage?.material.map || aspect === null) {
    // Without a merge the body keeps its material, and the default is written into its extras so
    // that the patch takes effect.
    if (isBodyFacing) setCameraFacingSlot(material, 'map', true);
    return null;
  }
  body.geometry.computeBoundingBox();
  const box = body.geometry.boundingBox;
  const height = box ? box.max.y - box.min.y : 0;
  if (!box || !Number.isFinite(height) || height <= 0) return null;

  const merged = new GalaxyProjectionMaterial().copy(material);
  merged.map = bandage.material.map;
  merged.emissiveMap = material.map;
  merged.emissive.setScalar(0.28);
  const center: [number, number, number] = [
    (box.min.x + box.max.x) / 2,
    (box.min.y + box.max.y) / 2,
    (box.min.z + box.max.z) / 2,
  ];
  writeCombinedGalaxy(merged, { role: 'combined', center, height, aspect });
  // The body's picture moves from map to emissiveMap, so its sway is read from one slot and
  // written under the other.
  const sways = { map: readSway(bandage.material, 'map'), emissiveMap: readSway(material, 'map') };
  if (sways.map || sways.emissiveMap) writeSways(merged, sways);
  setCameraFacingSlot(merged, 'map', isCameraFacingSlot(bandage.material, 'map'));
  setCameraFacingSlot(merged, 'emissiveMap', isBodyFacing);
  body.material = merged;
  return bandage;
}

/** Replaces the materials of galaxy skins below a node by `GalaxyProjectionMaterial`. */
export function mergeGalaxySkin(root: Object3D) {
  const merged = new Map<MeshStandardMaterial, GalaxyProjectionMaterial>();
  const bandages: Object3D[] = [];
  root.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    const material: unknown = mesh.material;
    // A merged material still has the combined role and both textures, so without this check a
    // second run would copy it again.
    if (!(material instanceof MeshStandardMaterial) || material instanceof GalaxyProjectionMaterial) return;
    const role = readGalaxyRole(material);
    if (role === 'combined' && material.map && material.emissiveMap) {
      // Meshes that shared a combined material go on sharing its replacement.
      const galaxy = merged.get(material) ?? new GalaxyProjectionMaterial().copy(material);
      merged.set(material, galaxy);
      setCameraFacingSlot(galaxy, 'emissiveMap', isCameraFacingSlot(material, 'emissiveMap', true));
      mesh.material = galaxy;
    } else if (role === 'body' && mesh instanceof SkinnedMesh && material.map) {
      const bandage = mergeBandage(mesh, material);
      if (bandage) bandages.push(bandage);
    }
  });
  // Bandages are detached after the traversal, because removing a child during it would shift the
  // list that three.js is walking.
  for (const bandage of bandages) bandage.removeFromParent();
}
