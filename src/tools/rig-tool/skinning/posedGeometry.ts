import { BufferAttribute, type BufferGeometry, type Mesh } from 'three';
import { posedVertices } from './posedVertices.ts';

/** Turns the triangles of a mirrored mesh, whose outside would be inside otherwise. */
function flipTriangles(geometry: BufferGeometry) {
  const count = geometry.index?.count ?? geometry.getAttribute('position').count;
  const cornerOf = (place: number) => geometry.index?.getX(place) ?? place;
  const corners = Array.from({ length: count }, (_, place) =>
    cornerOf(place - (place % 3) + 2 - (place % 3)),
  );
  geometry.setIndex(corners);
}

/** Copies a mesh's geometry as it stands in the world, in the current pose. The world matrices must be up to date. */
export function posedGeometry(mesh: Mesh): BufferGeometry {
  const geometry = mesh.geometry.clone().applyMatrix4(mesh.matrixWorld);
  geometry.userData = {};
  geometry.morphAttributes = {};
  geometry.setAttribute('position', new BufferAttribute(posedVertices(mesh), 3));
  if (geometry.getAttribute('normal')) {
    geometry.setAttribute('normal', new BufferAttribute(posedVertices(mesh, 'normal'), 3));
    geometry.normalizeNormals();
  }
  if (mesh.matrixWorld.determinant() < 0) flipTriangles(geometry);
  return geometry;
}
