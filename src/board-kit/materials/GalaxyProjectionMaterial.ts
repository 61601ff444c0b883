/*
 * Patches the standard material's fragment shader so that the colour map's alpha blends it over
 * the emissive map. Without both maps, the stock shader chunks apply.
 */
import { MeshStandardMaterial, type WebGLProgramParametersWithUniforms } from 'three';

const colorStage = `
#if defined( USE_MAP ) && defined( USE_EMISSIVEMAP )
  vec4 bandage = texture2D( map, vMapUv );
  vec3 galaxy = texture2D( emissiveMap, vEmissiveMapUv ).rgb;
  diffuseColor.rgb *= mix( galaxy, bandage.rgb, bandage.a );
#else
  #include <map_fragment>
#endif
`;

/**
 * Uses `galaxy` and `bandage` from the colour stage, which must therefore run earlier in the
 * shader. With alpha 0.25, the glow is 0.18 * 0.75 = 0.135 of the galaxy colour.
 */
const emissiveStage = `
#if defined( USE_MAP ) && defined( USE_EMISSIVEMAP )
  totalEmissiveRadiance = galaxy * 0.18 * ( 1.0 - bandage.a );
#else
  #include <emissivemap_fragment>
#endif
`;

/** Renders a bandage (colour map with alpha) over a slightly glowing galaxy (emissive map). */
export class GalaxyProjectionMaterial extends MeshStandardMaterial {
  override onBeforeCompile = (shader: WebGLProgramParametersWithUniforms) => {
    shader.fragmentShader = shader.fragmentShader
      .replace('#include <map_fragment>', colorStage)
      .replace('#include <emissivemap_fragment>', emissiveStage);
  };

  /**
   * Keeps three.js from sharing a cached program with unpatched standard materials.
   */
  override customProgramCacheKey = () => 'nuvaro-galaxy-projection-v1';
}
