import { type Material, MeshBasicMaterial, MeshStandardMaterial, ShaderChunk, Texture } from 'three';

/** A texture that has its own coordinate in three.js shaders. */
export interface TextureSlot {
  name: string;
  /** Name of the coordinate in the shader. */
  coordinate: string;
  /** Name of the texture's transform matrix in the shader. */
  transform: string;
}

const coordinateLine = /(v\w+Uv) = \( (\w+)Transform \* vec3/g;

/** By name, in the order of three.js. */
export const textureSlots: ReadonlyMap<string, TextureSlot> = new Map(
  [...ShaderChunk.uv_vertex.matchAll(coordinateLine)]
    .map(([, coordinate = '', name = '']) => ({ name, coordinate, transform: `${name}Transform` }))
    .filter(({ name }) => name !== 'displacementMap')
    .map((slot) => [slot.name, slot]),
);

export function textureOf(material: Material, slot: string): Texture | null {
  const texture: unknown = Reflect.get(material, slot);
  return texture instanceof Texture ? texture : null;
}

export const canPatchTextureSlot = (material: Material, slot: string): boolean =>
  (material instanceof MeshStandardMaterial || material instanceof MeshBasicMaterial) &&
  textureSlots.has(slot) &&
  textureOf(material, slot) !== null;

/** Width divided by height of a texture's image; null while it has no size. */
export function pictureAspect(texture: Texture | null): number | null {
  const picture: unknown = texture?.image;
  if (typeof picture !== 'object' || picture === null) return null;
  const width: unknown = Reflect.get(picture, 'width');
  const height: unknown = Reflect.get(picture, 'height');
  const aspect = typeof width === 'number' && typeof height === 'number' ? width / height : 0;
  return Number.isFinite(aspect) && aspect > 0 ? aspect : null;
}
