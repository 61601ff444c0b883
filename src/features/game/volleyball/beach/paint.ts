import { BufferAttribute, type BufferGeometry, Color, type Matrix4 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** Lower parts of every object are darker, by this much at the ground. */
const groundShade = new Color('#8a6a86');
const shadedHeight = 0.9;

/** Prepares a shape for `merge`: placed in the scene, with one colour in its vertices. */
export function paint(
  shape: BufferGeometry,
  color: string,
  place?: Matrix4,
  isShaded = true,
): BufferGeometry {
  const flat = shape.index ? shape.toNonIndexed() : shape;
  if (flat !== shape) shape.dispose();
  if (place) flat.applyMatrix4(place);
  flat.deleteAttribute('uv');
  const position = flat.getAttribute('position');
  const colors = new Float32Array(position.count * 3);
  const plain = new Color(color);
  const shaded = plain.clone().multiply(groundShade);
  const mixed = new Color();
  for (let vertex = 0; vertex < position.count; vertex += 1) {
    const part = isShaded ? Math.min(1, Math.max(0, 1 - position.getY(vertex) / shadedHeight)) : 0;
    mixed.lerpColors(plain, shaded, part * 0.55).toArray(colors, vertex * 3);
  }
  flat.setAttribute('color', new BufferAttribute(colors, 3));
  return flat;
}

/** One geometry of many painted shapes, which are used up. */
export function merge(shapes: BufferGeometry[]): BufferGeometry {
  const merged = mergeGeometries(shapes);
  for (const shape of shapes) shape.dispose();
  return merged;
}
