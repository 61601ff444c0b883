import { BufferAttribute, type BufferGeometry, Color, type Mesh } from 'three';
import { weightColor } from '../skeleton/boneNames.ts';
import { boneIndexIn } from '../skeleton/bones.ts';
import { slotsPerVertex } from '../skinning/influences.ts';
import { editableSkinSlots, isWeighted } from '../skinning/skinSlots.ts';
import { type BoneNode, viewerState } from '../state.ts';

type Attribute = ReturnType<BufferGeometry['getAttribute']>;

/** Entries in `userData` of a painted geometry. */
interface PaintData {
  /** The geometry's own colours; null when it has none. */
  wpOrig?: Attribute | null;
  /** Colours of the weights, for the next painting. */
  wpAttr?: BufferAttribute;
}

const shades = 1024;

/** Colours of the weights from 0 to 1. */
const shadeTable = new Float32Array((shades + 1) * 3);
for (let shade = 0; shade <= shades; shade += 1) {
  weightColor(shade / shades, new Color()).toArray(shadeTable, shade * 3);
}

function hasAncestor(mesh: Mesh, bone: BoneNode): boolean {
  let ancestor = mesh.parent;
  while (ancestor && ancestor !== bone) ancestor = ancestor.parent;
  return ancestor !== null;
}

/** Colours every vertex by the bone's weight on it; all by 0 without a bone. */
export function paintBoneWeights(mesh: Mesh, bone: BoneNode | null) {
  const { geometry } = mesh;
  const { count } = geometry.getAttribute('position');
  // A copied geometry shares this object with its source, so it is replaced, not changed.
  const data: PaintData = { ...geometry.userData };
  const own: Attribute | undefined = geometry.getAttribute('color');
  if (data.wpOrig === undefined) data.wpOrig = own ?? null;
  if (data.wpAttr?.count !== count) {
    data.wpAttr = new BufferAttribute(new Float32Array(count * 3), 3);
  }
  geometry.userData = data;
  const colors = data.wpAttr.array;

  if (bone && isWeighted(mesh)) {
    const wanted = boneIndexIn(mesh, bone);
    const { indices, weights } = editableSkinSlots(geometry);
    for (let vertex = 0; vertex < count; vertex += 1) {
      let weight = 0;
      for (let slot = vertex * slotsPerVertex; slot < (vertex + 1) * slotsPerVertex; slot += 1) {
        if (indices[slot] === wanted) weight += weights[slot]!;
      }
      const shade = Math.round(Math.min(Math.max(weight, 0), 1) * shades) * 3;
      colors[vertex * 3] = shadeTable[shade]!;
      colors[vertex * 3 + 1] = shadeTable[shade + 1]!;
      colors[vertex * 3 + 2] = shadeTable[shade + 2]!;
    }
  } else {
    const shade = bone && hasAncestor(mesh, bone) ? shades * 3 : 0;
    for (let place = 0; place < colors.length; place += 1) colors[place] = shadeTable[shade + (place % 3)]!;
  }
  data.wpAttr.needsUpdate = true;
  geometry.setAttribute('color', data.wpAttr);
}

/** Gives every mesh its own colours back. */
export function clearWeightPaint() {
  const { meshes, autoSkin } = viewerState;
  for (const { geometry } of [...meshes, ...autoSkin.originals, ...autoSkin.generated]) {
    const { wpOrig, ...data }: PaintData = geometry.userData;
    if (wpOrig === undefined) continue;
    if (wpOrig) geometry.setAttribute('color', wpOrig);
    else geometry.deleteAttribute('color');
    geometry.userData = data;
  }
}

/** Copies a geometry with its own colours, also while it is painted. */
export function unpaintedCopy(geometry: BufferGeometry): BufferGeometry {
  const copy = geometry.clone();
  const { wpOrig, wpAttr: _paint, ...userData }: PaintData = geometry.userData;
  copy.userData = userData;
  if (wpOrig) copy.setAttribute('color', wpOrig.clone());
  else if (wpOrig === null) copy.deleteAttribute('color');
  return copy;
}
