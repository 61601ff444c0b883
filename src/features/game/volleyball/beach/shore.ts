import { Color, Float32BufferAttribute, PlaneGeometry } from 'three';

const beachLength = 58;
const beachWidth = 24;
export const seaLevel = -0.14;

/** Distance from the beach's edge, negative on land; the sea's shader has the same formula. */
export const shoreDistance = (x: number, z: number) =>
  Math.max(Math.abs(x) - beachLength / 2 + 1.6, Math.abs(z) - beachWidth / 2 + 1.6) +
  0.35 * Math.sin(x * 0.55) +
  0.25 * Math.sin(z * 0.8 + x * 0.3);

export const shoreDistanceShader = /* glsl */ `
  float shoreDistance(vec2 p) {
    return max(abs(p.x) - ${(beachLength / 2 - 1.6).toFixed(1)}, abs(p.y) - ${(beachWidth / 2 - 1.6).toFixed(1)})
      + 0.35 * sin(p.x * 0.55) + 0.25 * sin(p.y * 0.8 + p.x * 0.3);
  }
`;

const clampUnit = (value: number) => Math.min(1, Math.max(0, value));
const dry = new Color('#ffffff');
const wet = new Color('#b28a68');

/** Level sand that slopes into the water at its edge, where it is wet. */
export function createSand(): PlaneGeometry {
  const sand = new PlaneGeometry(beachLength, beachWidth, beachLength, beachWidth * 2).rotateX(-Math.PI / 2);
  const position = sand.getAttribute('position');
  const colors: number[] = [];
  const color = new Color();
  for (let vertex = 0; vertex < position.count; vertex += 1) {
    const distance = shoreDistance(position.getX(vertex), position.getZ(vertex));
    position.setY(vertex, -0.3 * clampUnit((distance + 1.2) / 2.2));
    color.lerpColors(dry, wet, clampUnit((distance + 1.1) / 0.9));
    colors.push(...color.toArray());
  }
  sand.setAttribute('color', new Float32BufferAttribute(colors, 3));
  sand.computeVertexNormals();
  return sand;
}
