/*
 * Turns a game character into a plain, finely divided GLB for tests that need a heavy body without
 * a skin. The skinned mesh is taken out of the scene and its triangles are split until there are
 * enough vertices; the node tree is written out around it with its transforms. Positions, normals
 * and corners then go into one buffer, whose views and accessors follow that same order.
 */
import { Mesh, type Object3D, SkinnedMesh } from 'three';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { packModel } from './testModel.ts';

interface Surface {
  /** Per vertex three coordinates, and three of the normal. */
  positions: number[];
  normals: number[];
  /**
   * Vertex numbers, three for each triangle.
   */
  corners: number[];
}

/** Splits triangles into four until there are `count` vertices. */
function refine({ positions, normals, corners }: Surface, count: number): Surface {
  // Neighbouring triangles share the middle of their common edge. The smaller number comes first
  // in the key, so 5-2 and 2-5 both give "2 5" and no vertex is made twice.
  const middles = new Map<string, number>();
  const middleOf = (a: number, b: number): number => {
    const edge = a < b ? `${a} ${b}` : `${b} ${a}`;
    const known = middles.get(edge);
    if (known !== undefined) return known;
    const middle = positions.length / 3;
    // Grows the arrays that were passed in; both get three values, so a vertex has the same number
    // in each.
    for (const values of [positions, normals]) {
      for (let axis = 0; axis < 3; axis += 1)
        values.push((values[a * 3 + axis]! + values[b * 3 + axis]!) / 2);
    }
    middles.set(edge, middle);
    return middle;
  };
  const refined: number[] = [];
  for (let place = 0; place < corners.length; place += 3) {
    const [a, b, c] = corners.slice(place, place + 3) as [number, number, number];
    // Checked before each triangle, which adds at most three vertices, so a pass overshoots by two
    // at most. One triangle with a count of 10 grows from 3 to 6 vertices, then to 9 and 12, and
    // the last two triangles stay whole.
    if (positions.length / 3 >= count) {
      refined.push(a, b, c);
      continue;
    }
    const [ab, bc, ca] = [middleOf(a, b), middleOf(b, c), middleOf(c, a)];
    // Three corner triangles and the middle one, all wound like the original, so that they face
    // the same way.
    refined.push(a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca);
  }
  const surface = { positions, normals, corners: refined };
  return positions.length / 3 < count ? refine(surface, count) : surface;
}

/** One of the game's characters as a GLB without a skin, with at least `count` vertices. */
export async function buildFineBody(name: string, count: number): Promise<Buffer> {
  const { scene } = await readCharacter(name);
  const nodes: object[] = [];
  let body: Surface | undefined;
  const addNode = (node: Object3D): number => {
    // The filter sees all children before the first is visited, so it drops meshes only when an
    // earlier branch has given the body.
    const children = node.children.filter((child) => !(child instanceof Mesh && body)).map(addNode);
    if (node instanceof SkinnedMesh) {
      const { position, normal } = node.geometry.attributes;
      const corners = [...node.geometry.index!.array];
      body = refine({ positions: [...position!.array], normals: [...normal!.array], corners }, count);
    }
    const transform = {
      translation: node.position.toArray(),
      rotation: node.quaternion.toArray(),
      scale: node.scale.toArray(),
    };
    const mesh = node instanceof Mesh ? { mesh: 0 } : {};
    // Children are pushed before their parent, so their numbers are known here and the root comes
    // last. glTF allows no empty list of children.
    nodes.push({ name: node.name, ...transform, ...mesh, ...(children.length > 0 && { children }) });
    return nodes.length - 1;
  };
  const root = addNode(scene);
  const { positions, normals, corners } = body!;
  const parts = [Float32Array.from(positions), Float32Array.from(normals), Uint32Array.from(corners)];
  let byteOffset = 0;
  const bufferViews = parts.map(({ byteLength }) => {
    byteOffset += byteLength;
    return { buffer: 0, byteOffset: byteOffset - byteLength, byteLength };
  });
  const axisValues = (axis: number) => positions.filter((_, place) => place % 3 === axis);
  // Wrapped, because reduce also passes the index and the array, which would turn Math.min into
  // NaN.
  const bound = (pick: (a: number, b: number) => number) =>
    [0, 1, 2].map((axis) => axisValues(axis).reduce((a, b) => pick(a, b)));
  const vertices = positions.length / 3;
  const document = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [root] }],
    nodes,
    meshes: [{ primitives: [{ attributes: { POSITION: 0, NORMAL: 1 }, indices: 2 }] }],
    accessors: [
      {
        bufferView: 0,
        componentType: 5126,
        count: vertices,
        type: 'VEC3',
        min: bound(Math.min),
        max: bound(Math.max),
      },
      { bufferView: 1, componentType: 5126, count: vertices, type: 'VEC3' },
      { bufferView: 2, componentType: 5125, count: corners.length, type: 'SCALAR' },
    ],
    bufferViews,
  };
  return packModel(document, Buffer.concat(parts.map(({ buffer }) => Buffer.from(buffer))));
}
