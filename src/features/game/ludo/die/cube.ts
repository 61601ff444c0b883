/** Radius of the rounded edges. The die extends from -1 to 1 on every axis. */
const edge = 0.3;
const flatHalf = 1 - edge;

/**
 * Intersection of the last ray: point and surface normal in die space. All rays share this object to avoid thousands of
 * allocations per frame.
 */
export const hit = { point: new Float32Array(3), normal: new Float32Array(3) };

/** Distance from a point to the surface of the rounded die. */
function distanceToDie(x: number, y: number, z: number): number {
  const outX = Math.max(Math.abs(x) - flatHalf, 0);
  const outY = Math.max(Math.abs(y) - flatHalf, 0);
  const outZ = Math.max(Math.abs(z) - flatHalf, 0);
  return Math.sqrt(outX * outX + outY * outY + outZ * outZ) - edge;
}

/** Returns false when the ray misses the die. */
export function castRay(origin: Float32Array, direction: Float32Array): boolean {
  let near = -Infinity;
  let far = Infinity;
  for (let axis = 0; axis < 3; axis += 1) {
    const along = direction[axis]!;
    const start = origin[axis]!;
    if (Math.abs(along) < 1e-6) {
      if (Math.abs(start) > 1) return false;
      continue;
    }
    const entry = (-Math.sign(along) - start) / along;
    near = Math.max(near, entry);
    far = Math.min(far, entry + 2 / Math.abs(along));
  }
  // Sphere tracing from the bounding cube to the rounded surface.
  for (let way = near; way <= far; ) {
    const x = origin[0]! + way * direction[0]!;
    const y = origin[1]! + way * direction[1]!;
    const z = origin[2]! + way * direction[2]!;
    const distance = distanceToDie(x, y, z);
    if (distance < 0.004) {
      setHit(x, y, z);
      return true;
    }
    way += distance;
  }
  return false;
}

function setHit(...point: [x: number, y: number, z: number]) {
  for (let axis = 0; axis < 3; axis += 1) {
    const place = point[axis]!;
    hit.point[axis] = place;
    hit.normal[axis] = (Math.sign(place) * Math.max(Math.abs(place) - flatHalf, 0)) / edge;
  }
}

/** Face of the last hit, with texture coordinates from 0 to 1: u to the right, v up. */
export const texture = { face: 1, u: 0, v: 0 };

const setTexture = (face: number, right: number, up: number) => {
  texture.face = face;
  texture.u = (right + 1) / 2;
  texture.v = (up + 1) / 2;
};

export function findTexture() {
  const [x = 0, y = 0, z = 0] = hit.point;
  const [lookX = 0, lookY = 0, lookZ = 0] = hit.normal;
  const sizeX = Math.abs(lookX);
  const sizeY = Math.abs(lookY);
  const sizeZ = Math.abs(lookZ);
  if (sizeX > sizeY && sizeX > sizeZ) setTexture(lookX > 0 ? 3 : 4, lookX > 0 ? z : -z, y);
  else if (sizeY > sizeZ) setTexture(lookY > 0 ? 2 : 5, x, lookY > 0 ? z : -z);
  else setTexture(lookZ > 0 ? 1 : 6, lookZ > 0 ? x : -x, y);
}
