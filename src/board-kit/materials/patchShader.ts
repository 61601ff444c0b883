/*
 * Edits three.js shader source by text replacement. The fragment part moves texture coordinates
 * over time, and the vertex part computes them from the body's position in view space. Both rely
 * on marker lines in the source: where a marker is missing, that replacement leaves the text as it
 * was. The names of coordinates and transforms come from textureSlots.
 */
import { type TextureAnimation, textureAnimationCodes } from './materialExtras.ts';
import { textureSlots } from './textureSlots.ts';

/** GLSL function that moves a texture coordinate. "up" is 1 for textures whose first row is at v = 1, else -1. */
const animationFunction = `
uniform float textureTime;
vec2 animateTexture( vec2 uv, int preset, float up ) {
  float angle = 6.283185307179586 * textureTime;
  if ( preset == ${textureAnimationCodes.wave} ) {
    float height = 0.5 + up * ( uv.y - 0.5 );
    float rise = sin( 10.4 * height + 3.8 * uv.x - angle );
    float fall = sin( 8.0 * height - 5.7 * uv.x + angle );
    return uv + vec2(
      0.24 * rise * ( uv.x - 0.5 ) + 0.043 * fall,
      up * ( 0.075 * fall * ( height - 0.5 ) + 0.028 * rise )
    );
  }
  if ( preset == ${textureAnimationCodes['pan-horizontal']} ) return uv + vec2( 0.075 * sin( angle ), 0.0 );
  if ( preset == ${textureAnimationCodes['pan-vertical']} ) return uv + vec2( 0.0, 0.075 * sin( angle ) );
  float zoom = smoothstep( 0.0, 1.0, textureTime );
  if ( preset == ${textureAnimationCodes['zoom-out']} ) zoom = 1.0 - zoom;
  if ( preset == ${textureAnimationCodes['zoom-in-out']} ) zoom = 0.5 - 0.5 * cos( angle );
  return 0.5 + ( uv - 0.5 ) * ( 1.0 - 0.3 * zoom );
}
`;

interface AnimatedSlot {
  slot: string;
  preset: TextureAnimation;
  isFlipped: boolean;
}

/** Replaces the texture coordinate in every sample of the slots by the animated one. */
export function injectUvAnimation(fragmentShader: string, slots: readonly AnimatedSlot[]): string {
  // The shared function is declared once, ahead of the per-slot code that calls it.
  let declarations = animationFunction;
  let start = '';
  for (const { slot, preset, isFlipped } of slots) {
    // The order of the generated text matters: animate_map reads the real vMapUv, and the #define
    // after it redirects later uses to mapAnimatedUv.
    const coordinate = textureSlots.get(slot)?.coordinate;
    // Varyings are read-only in the fragment shader, so their name is given to a local copy.
    declarations += `
vec2 ${slot}AnimatedUv;
vec2 animate_${slot}() {
  return animateTexture( ${coordinate}, ${textureAnimationCodes[preset]}, ${isFlipped ? '1.0' : '-1.0'} );
}
#define ${coordinate} ${slot}AnimatedUv
`;
    // The copies are filled at the start of main, because a global initializer in GLSL ES cannot
    // read a varying.
    start += `\n  ${slot}AnimatedUv = animate_${slot}();`;
  }
  // The declarations follow the include that declares the varyings they read. Replacer functions
  // insert their text literally, whereas a replacement string would give "$" a special meaning.
  return fragmentShader
    .replace('#include <uv_pars_fragment>', (include) => include + declarations)
    .replace('void main() {', (main) => main + start);
}

/** Projects the slots' textures onto the body from the camera's direction. */
export function projectCoordinates(vertexShader: string, slots: readonly string[]): string {
  const uniforms = slots.map((slot) => `uniform vec3 ${slot}Projection;\n`).join('');
  const coordinates = slots.map((name) => {
    const slot = textureSlots.get(name);
    // The body's centre samples the middle of the picture, shifted by the sway. For an upright
    // body with a flipped texture, the top has projected.y = 0.5 and samples v = 0.5 + 0.5 * 0.9 =
    // 0.95.
    const place = `vec2( 0.5 + ${name}Projection.z, 0.5 ) + projected * ${name}Projection.xy`;
    return `  ${slot?.coordinate} = ( ${slot?.transform} * vec3( ${place}, 1.0 ) ).xy;\n`;
  });
  // The block comes after project_vertex because it needs mvPosition, and there it overwrites the
  // coordinates set earlier from the mesh's uv. Dividing by the height in view space keeps the
  // picture's fit when the body is scaled.
  return vertexShader
    .replace(
      'void main() {',
      (main) => `uniform vec3 projectionCenter;\nuniform float projectionHeight;\n${uniforms}${main}`,
    )
    .replace(
      '#include <project_vertex>',
      (include) => `${include}
{
  mat4 projectionModelView = modelViewMatrix;
  #ifdef USE_BATCHING
    projectionModelView = projectionModelView * batchingMatrix;
  #endif
  #ifdef USE_INSTANCING
    projectionModelView = projectionModelView * instanceMatrix;
  #endif
  vec2 center = ( projectionModelView * vec4( projectionCenter, 1.0 ) ).xy;
  float height = max( projectionHeight * length( projectionModelView[ 1 ].xyz ), 0.0001 );
  vec2 projected = ( mvPosition.xy - center ) / height;
${coordinates.join('')}}`,
    );
}
