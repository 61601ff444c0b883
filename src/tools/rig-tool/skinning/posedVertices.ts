import { Matrix3, Matrix4, type Mesh } from 'three';
import { isWeighted } from './skinSlots.ts';

/** Vertices with a smaller sum of weights follow the mesh instead of the bones. */
const leastWeightSum = 1e-6;

const normalMatrix = new Matrix3();
const turn = new Matrix4();

/** Writes the upper three rows of a matrix in column-major order. */
function writeRows(matrix: Matrix4, target: Float64Array, start: number) {
  const { elements } = matrix;
  for (let column = 0; column < 4; column += 1) {
    for (let row = 0; row < 3; row += 1) target[start + column * 3 + row] = elements[column * 4 + row]!;
  }
}

type VertexAttribute = 'position' | 'normal';

/** Matrices from mesh to world space: one for each bone, then one for vertices without weights. */
function worldMatrices(mesh: Mesh, attribute: VertexAttribute): Float64Array {
  const write = (matrix: Matrix4, target: Float64Array, start: number) => {
    const isNormal = attribute === 'normal';
    writeRows(isNormal ? turn.setFromMatrix3(normalMatrix.getNormalMatrix(matrix)) : matrix, target, start);
  };
  if (!isWeighted(mesh)) {
    const rows = new Float64Array(12);
    write(mesh.matrixWorld, rows, 0);
    return rows;
  }
  const { skeleton, bindMatrix, bindMatrixInverse } = mesh;
  const rows = new Float64Array(12 * (skeleton.bones.length + 1));
  const fromBind = mesh.matrixWorld.clone().multiply(bindMatrixInverse);
  const matrix = new Matrix4();
  for (const [index, bone] of skeleton.bones.entries()) {
    matrix.multiplyMatrices(fromBind, bone.matrixWorld);
    matrix.multiply(skeleton.boneInverses[index]!).multiply(bindMatrix);
    write(matrix, rows, index * 12);
  }
  write(mesh.matrixWorld, rows, skeleton.bones.length * 12);
  return rows;
}

/**
 * Vertex positions of a mesh in the world, in the current pose. The world matrices must be up to date. With "normal",
 * the normals, not of unit length.
 */
export function posedVertices(
  mesh: Mesh,
  attribute: VertexAttribute = 'position',
  target?: Float32Array,
): Float32Array {
  const source = mesh.geometry.getAttribute(attribute);
  const moved = attribute === 'position' ? 1 : 0;
  const result = target ?? new Float32Array(source.count * 3);
  const matrices = worldMatrices(mesh, attribute);
  const unbound = matrices.length - 12;
  const indices = unbound > 0 ? mesh.geometry.getAttribute('skinIndex') : null;
  const weights = unbound > 0 ? mesh.geometry.getAttribute('skinWeight') : null;
  const sum = new Float64Array(12);
  for (let vertex = 0; vertex < source.count; vertex += 1) {
    let total = 0;
    if (indices && weights) {
      sum.fill(0);
      for (let slot = 0; slot < 4; slot += 1) {
        const weight = weights.getComponent(vertex, slot);
        if (weight === 0) continue;
        total += Math.abs(weight);
        const start = indices.getComponent(vertex, slot) * 12;
        for (let cell = 0; cell < 12; cell += 1) sum[cell]! += weight * matrices[start + cell]!;
      }
    }
    // Weights that are no numbers leave the vertex without a place, as they do on the screen.
    const isBound = total > leastWeightSum || Number.isNaN(total);
    const m = isBound ? sum : matrices;
    const at = isBound ? 0 : unbound;
    const x = source.getX(vertex);
    const y = source.getY(vertex);
    const z = source.getZ(vertex);
    for (let row = 0; row < 3; row += 1) {
      result[vertex * 3 + row] =
        m[at + row]! * x + m[at + 3 + row]! * y + m[at + 6 + row]! * z + m[at + 9 + row]! * moved;
    }
  }
  return result;
}
