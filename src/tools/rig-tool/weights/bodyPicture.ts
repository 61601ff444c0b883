import { Matrix4, type OrthographicCamera, type PerspectiveCamera, type SkinnedMesh } from 'three';
import { posedVertices } from '../skinning/posedVertices.ts';
import { distinctSkins, editableSkinSlots } from '../skinning/skinSlots.ts';
import { createTriangleGrid } from './triangleGrid.ts';

type StageCamera = PerspectiveCamera | OrthographicCamera;

/** Pixels beyond the edges of the canvas that are included, as the largest brush reaches them. */
const margin = 128;
/** Rounding must not leave a gap between two triangles that share an edge. */
const edgeTolerance = 1e-4;

interface Part {
  mesh: SkinnedMesh;
  /** Numbers of its vertices. */
  start: number;
  end: number;
}

/** Corners of all drawn triangles. */
function listCorners(parts: readonly Part[]): Uint32Array {
  const ranges = parts.map(({ mesh, start }) => {
    const { index, drawRange } = mesh.geometry;
    const total = index?.count ?? mesh.geometry.getAttribute('position').count;
    const length = Math.max(Math.min(total - drawRange.start, drawRange.count), 0);
    return { index, first: drawRange.start, length: length - (length % 3), start };
  });
  const corners = new Uint32Array(ranges.reduce((total, { length }) => total + length, 0));
  let place = 0;
  for (const { index, first, length, start } of ranges) {
    for (let corner = first; corner < first + length; corner += 1) {
      corners[place] = start + (index ? index.getX(corner) : corner);
      place += 1;
    }
  }
  return corners;
}

const viewOf = (camera: StageCamera) =>
  new Matrix4().multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);

/**
 * Meshes in their current pose as the camera sees them. Vertices of all meshes are numbered through, shared ones once;
 * places are pixels of the canvas. The world matrices of meshes, bones and camera must be up to date.
 */
export function drawBodyPicture(
  meshes: readonly SkinnedMesh[],
  camera: StageCamera,
  width: number,
  height: number,
) {
  const view = viewOf(camera);
  const isPerspective = 'isPerspectiveCamera' in camera;
  let count = 0;
  const ownParts = distinctSkins(meshes).map((mesh): Part => {
    const start = count;
    count += mesh.geometry.getAttribute('position').count;
    return { mesh, start, end: count };
  });
  const parts = meshes.map((mesh): Part => {
    const { weights } = editableSkinSlots(mesh.geometry);
    const own = ownParts.find((part) => editableSkinSlots(part.mesh.geometry).weights === weights)!;
    return { ...own, mesh };
  });
  const x = new Float64Array(count);
  const y = new Float64Array(count);
  /** Grows towards the camera and can be interpolated linearly in screen space, unlike the distance. */
  const nearness = new Float64Array(count);
  const isInFront = new Uint8Array(count);
  const isInView = new Uint8Array(count);
  const distanceOf = (near: number) => (isPerspective ? 1 / near : -near);

  const m = view.elements;
  const toCamera = camera.matrixWorldInverse.elements;
  for (const { mesh, start, end } of ownParts) {
    const places = posedVertices(mesh);
    for (let vertex = start; vertex < end; vertex += 1) {
      const at = (vertex - start) * 3;
      const px = places[at]!;
      const py = places[at + 1]!;
      const pz = places[at + 2]!;
      const w = m[3]! * px + m[7]! * py + m[11]! * pz + m[15]!;
      const depth = (m[2]! * px + m[6]! * py + m[10]! * pz + m[14]!) / w;
      const distance = -(toCamera[2]! * px + toCamera[6]! * py + toCamera[10]! * pz + toCamera[14]!);
      x[vertex] = (((m[0]! * px + m[4]! * py + m[8]! * pz + m[12]!) / w + 1) / 2) * width;
      y[vertex] = ((1 - (m[1]! * px + m[5]! * py + m[9]! * pz + m[13]!) / w) / 2) * height;
      nearness[vertex] = isPerspective ? 1 / distance : -distance;
      isInFront[vertex] = w > 0 ? 1 : 0;
      isInView[vertex] = w > 0 && Math.abs(depth) <= 1 ? 1 : 0;
    }
  }

  const corners = listCorners(parts);
  const trianglesAround = createTriangleGrid(
    { x, y, isUsable: isInFront, corners },
    { left: -margin, top: -margin, width: width + 2 * margin, height: height + 2 * margin },
  );

  /** Nearness of a triangle at a place; minus infinity beside it. */
  const nearnessAt = (triangle: number, placeX: number, placeY: number): number => {
    const a = corners[triangle]!;
    const b = corners[triangle + 1]!;
    const c = corners[triangle + 2]!;
    const abX = x[b]! - x[a]!;
    const abY = y[b]! - y[a]!;
    const acX = x[c]! - x[a]!;
    const acY = y[c]! - y[a]!;
    const toX = placeX - x[a]!;
    const toY = placeY - y[a]!;
    const area = abX * acY - acX * abY;
    const shareB = (toX * acY - acX * toY) / area;
    const shareC = (abX * toY - toX * abY) / area;
    const isInside =
      shareB >= -edgeTolerance && shareC >= -edgeTolerance && shareB + shareC <= 1 + edgeTolerance;
    if (!isInside) return Number.NEGATIVE_INFINITY;
    const near = nearness[a]!;
    return near + shareB * (nearness[b]! - near) + shareC * (nearness[c]! - near);
  };

  const sourceOf = (vertex: number) => {
    const { mesh, start } = ownParts.find(({ end }) => vertex < end)!;
    return { mesh, vertex: vertex - start };
  };

  return {
    sourceOf,

    /** False when the view has changed since. */
    shows(other: StageCamera, otherWidth: number, otherHeight: number): boolean {
      const { elements } = viewOf(other);
      return (
        otherWidth === width &&
        otherHeight === height &&
        view.elements.every((value, cell) => Math.abs(value - elements[cell]!) < 1e-4)
      );
    },

    /** Vertices around a place, including hidden ones. */
    verticesWithin(placeX: number, placeY: number, radius: number): number[] {
      const found: number[] = [];
      for (let vertex = 0; vertex < count; vertex += 1) {
        const toX = x[vertex]! - placeX;
        const toY = y[vertex]! - placeY;
        if (toX * toX + toY * toY <= radius * radius && isInView[vertex]) found.push(vertex);
      }
      return found;
    },

    /** Whether a surface lies before the vertex by more than a length in the world. */
    isHidden(vertex: number, tolerance: number): boolean {
      const own = nearness[vertex]!;
      const limit = distanceOf(own) - tolerance;
      for (const triangle of trianglesAround(x[vertex]!, y[vertex]!)) {
        const isBehind =
          nearness[corners[triangle]!]! <= own &&
          nearness[corners[triangle + 1]!]! <= own &&
          nearness[corners[triangle + 2]!]! <= own;
        if (isBehind) continue;
        const near = nearnessAt(triangle, x[vertex]!, y[vertex]!);
        if (near > own && distanceOf(near) < limit) return true;
      }
      return false;
    },

    /** The foremost triangle at a place: its mesh, and its corner that lies nearest on the picture. */
    pick(placeX: number, placeY: number) {
      let foremost = Number.NEGATIVE_INFINITY;
      let picked: number | null = null;
      for (const triangle of trianglesAround(placeX, placeY)) {
        const near = nearnessAt(triangle, placeX, placeY);
        if (near > foremost) [foremost, picked] = [near, triangle];
      }
      if (picked === null) return null;
      const [nearest] = [...corners.subarray(picked, picked + 3)]
        .map((corner) => ({
          ...sourceOf(corner),
          distance: Math.hypot(x[corner]! - placeX, y[corner]! - placeY),
        }))
        .sort((a, b) => a.distance - b.distance);
      return nearest!;
    },
  };
}

export type BodyPicture = ReturnType<typeof drawBodyPicture>;
