import { Color, type Material, MeshStandardMaterial, type Object3D } from 'three';
import { listSkinnedMeshes } from './cloneModel.ts';

/** The default character's blue shirt and its lighter trim keep their shades in another colour. */
const dye = `
#include <map_fragment>
{
  vec3 cloth = diffuseColor.rgb;
  float isCloth = smoothstep( 0.25, 0.5, ( cloth.b - cloth.r ) / max( cloth.b, 0.001 ) );
  float isTrim = smoothstep( 0.4, 0.75, cloth.g / max( cloth.b, 0.001 ) );
  float shade = cloth.b / mix( 0.456, 0.624, isTrim );
  diffuseColor.rgb = mix( cloth, mix( clothes, vec3( 1.0 ), 0.55 * isTrim ) * shade, isCloth );
}
`;

function dyed(material: MeshStandardMaterial, color: string): MeshStandardMaterial {
  const copy = material.clone();
  // Seat colours are light, as they are made for names and rings.
  const clothes = { value: new Color(color).offsetHSL(0, 0.1, -0.22) };
  copy.onBeforeCompile = (shader) => {
    shader.uniforms.clothes = clothes;
    shader.fragmentShader = `uniform vec3 clothes;\n${shader.fragmentShader.replace('#include <map_fragment>', dye)}`;
  };
  copy.customProgramCacheKey = () => 'dyed-clothes';
  return copy;
}

/** Gives a copy of the default character clothes of this colour; returns its own materials, to be disposed of. */
export function dyeClothes(character: Object3D, color: string): Material[] {
  return listSkinnedMeshes(character).flatMap((mesh) => {
    const { material } = mesh;
    if (!(material instanceof MeshStandardMaterial)) return [];
    const own = dyed(material, color);
    mesh.material = own;
    return [own];
  });
}
