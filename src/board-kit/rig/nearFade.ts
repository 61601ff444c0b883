import type { Material } from 'three';

/** Units from the camera at which nothing is left of the material, and from which on it is whole. */
const gone = 0.16;
const whole = 0.26;

/** Drops more and more pixels towards the camera, which needs no sorting unlike transparency. */
const fade = `
#include <clipping_planes_fragment>
{
  float grain = fract( 52.9829189 * fract( dot( gl_FragCoord.xy, vec2( 0.06711056, 0.00583715 ) ) ) );
  if ( smoothstep( ${gone}, ${whole}, length( vViewPosition ) ) <= grain ) discard;
}
`;

/** By their originals. Each new copy would have its shader compiled, which stops the picture for a moment. */
const copies = new WeakMap<Material, Material>();

/**
 * A copy, with the same changes of its shader, that disappears where it comes too near to the camera. It is disposed with
 * the original.
 */
export function fadeNearCamera(material: Material): Material {
  const known = copies.get(material);
  if (known) return known;
  const copy = material.clone();
  copies.set(material, copy);
  material.addEventListener('dispose', () => copy.dispose());
  copy.onBeforeRender = material.onBeforeRender.bind(material);
  copy.onBeforeCompile = (shader, renderer) => {
    material.onBeforeCompile(shader, renderer);
    shader.fragmentShader = shader.fragmentShader.replace('#include <clipping_planes_fragment>', fade);
  };
  copy.customProgramCacheKey = () => `${material.customProgramCacheKey()}|near-fade`;
  return copy;
}
