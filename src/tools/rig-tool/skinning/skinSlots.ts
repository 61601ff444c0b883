import {
  BufferAttribute,
  type BufferGeometry,
  type InterleavedBufferAttribute,
  type Mesh,
  SkinnedMesh,
} from 'three';
import { slotsPerVertex } from './influences.ts';

/** A mesh whose vertices are bound to bones. */
export const isWeighted = (mesh: Mesh): mesh is SkinnedMesh =>
  mesh instanceof SkinnedMesh &&
  Boolean(
    mesh.skeleton && mesh.geometry.getAttribute('skinIndex') && mesh.geometry.getAttribute('skinWeight'),
  );

/** Bones and weights of all vertices, four slots each. */
export interface SkinSlots {
  indices: Uint16Array;
  weights: Float32Array;
}

type Attribute = BufferAttribute | InterleavedBufferAttribute;

/** Unpacked attributes by their packed ones, so that meshes go on sharing them. */
const unpackedAttributes = new WeakMap<Attribute, BufferAttribute>();

function unpack(attribute: Attribute, ArrayType: typeof Uint16Array | typeof Float32Array): BufferAttribute {
  if (attribute instanceof BufferAttribute && attribute.array instanceof ArrayType) return attribute;
  const known = unpackedAttributes.get(attribute);
  if (known) return known;
  const values = new ArrayType(attribute.count * slotsPerVertex);
  for (let place = 0; place < values.length; place += 1) {
    values[place] = attribute.getComponent(Math.floor(place / slotsPerVertex), place % slotsPerVertex);
  }
  const unpacked = new BufferAttribute(values, slotsPerVertex);
  unpackedAttributes.set(attribute, unpacked);
  return unpacked;
}

/** The skin slots of a geometry, to be changed in place; packed 8-bit weights are converted to floats first. */
export function editableSkinSlots(geometry: BufferGeometry): SkinSlots {
  const indices = unpack(geometry.getAttribute('skinIndex'), Uint16Array);
  const weights = unpack(geometry.getAttribute('skinWeight'), Float32Array);
  geometry.setAttribute('skinIndex', indices);
  geometry.setAttribute('skinWeight', weights);
  return { indices: indices.array as Uint16Array, weights: weights.array as Float32Array };
}

/** One mesh for each set of slots: the parts of a body with several materials often share their vertices. */
export function distinctSkins(meshes: readonly SkinnedMesh[]): SkinnedMesh[] {
  const seen = new Set<Float32Array>();
  return meshes.filter(({ geometry }) => {
    const { weights } = editableSkinSlots(geometry);
    return !seen.has(weights) && seen.add(weights);
  });
}

/** Marks the skin slots for upload. */
export function markSkinChanged(geometry: BufferGeometry) {
  for (const name of ['skinIndex', 'skinWeight']) {
    const attribute = geometry.getAttribute(name);
    if (attribute instanceof BufferAttribute) attribute.needsUpdate = true;
  }
}
