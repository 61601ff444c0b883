import { CircleGeometry, Float32BufferAttribute, Mesh, MeshBasicMaterial } from 'three';

const radius = 0.5;
const darkness = 0.45;

/** Dark in the middle, transparent at its edge. */
function createGeometry() {
  const geometry = new CircleGeometry(radius, 20);
  const colors: number[] = [];
  for (let corner = 0; corner < geometry.getAttribute('position').count; corner += 1) {
    colors.push(0.12, 0.06, 0.14, corner === 0 ? darkness : 0);
  }
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 4));
  return geometry.rotateX(-Math.PI / 2);
}

/** Darkens the ground under a character where the scene casts no shadows. */
export const createContactShadow = () =>
  new Mesh(
    createGeometry(),
    new MeshBasicMaterial({ vertexColors: true, transparent: true, depthWrite: false }),
  );
