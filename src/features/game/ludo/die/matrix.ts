/** 3 × 3 rotation matrix, row-major, from die space to view space: x to the right, y up, z towards the viewer. */
export type Matrix = Float32Array;

export const createMatrix = (): Matrix => new Float32Array([1, 0, 0, 0, 1, 0, 0, 0, 1]);

export function multiplyMat3(a: Matrix, b: Matrix, out: Matrix) {
  for (let row = 0; row < 3; row += 1) {
    for (let column = 0; column < 3; column += 1) {
      let sum = 0;
      for (let i = 0; i < 3; i += 1) sum += a[row * 3 + i]! * b[i * 3 + column]!;
      out[row * 3 + column] = sum;
    }
  }
}

/** Right-handed rotation; the angle is in radians. */
export function setAxisAngleMat3(axisX: number, axisY: number, axisZ: number, angle: number, out: Matrix) {
  const length = Math.hypot(axisX, axisY, axisZ) || 1;
  const [x, y, z] = [axisX / length, axisY / length, axisZ / length];
  const [c, s] = [Math.cos(angle), Math.sin(angle)];
  const t = 1 - c;
  out.set([t * x * x + c, t * x * y - s * z, t * x * z + s * y]);
  out.set([t * x * y + s * z, t * y * y + c, t * y * z - s * x], 3);
  out.set([t * x * z - s * y, t * y * z + s * x, t * z * z + c], 6);
}

const quarter = Math.PI / 2;
const faceTurns: Record<number, [x: number, y: number, angle: number]> = {
  6: [1, 0, Math.PI],
  2: [1, 0, quarter],
  5: [1, 0, -quarter],
  3: [0, 1, -quarter],
  4: [0, 1, quarter],
};

/** Sets the rotation that turns a face towards the viewer. */
export function setLudoDiceFaceMatrix(face: number, out: Matrix) {
  const [x, y, angle] = faceTurns[face] ?? [1, 0, 0];
  setAxisAngleMat3(x, y, 0, angle, out);
}
