/*
 * Draws one flat square, turned to face up at height `y`, whose colours come wholly from the
 * fragment shader. The frame callback adds each frame's seconds to a `time` uniform, and the
 * shader slides two layers of noise along with it. Bright lines appear where the mixed noise
 * crosses 0.5.
 */
import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { frameOrder } from '#board-kit/frameOrder.ts';

/**
 * The uv goes from 0..1 to -1..1, so that (0, 0) is the middle. The fragment shader then reads its
 * noise from 35.5 to 44.5 on both axes.
 */
const vertexShader = `
varying vec2 place;
void main() {
  place = uv * 2.0 - 1.0;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Dark plates on a slow glow, which shines through where two of them meet. */
const fragmentShader = `
uniform float time;
varying vec2 place;

float dice(vec2 cell) {
  return fract(sin(dot(cell, vec2(41.3, 289.1))) * 4375.85);
}

float noise(vec2 at) {
  vec2 cell = floor(at);
  vec2 part = smoothstep(0.0, 1.0, at - cell);
  return mix(
    mix(dice(cell), dice(cell + vec2(1.0, 0.0)), part.x),
    mix(dice(cell + vec2(0.0, 1.0)), dice(cell + vec2(1.0, 1.0)), part.x),
    part.y
  );
}

void main() {
  vec2 at = place * 4.5 + 40.0;
  float drift = noise(at * 0.6 + time * 0.06);
  float plates = noise(at + drift * 2.5 - time * 0.05) * 0.65 + noise(at * 2.3 + drift * 3.0 + time * 0.08) * 0.35;
  float crack = 1.0 - smoothstep(0.0, 0.10, abs(plates - 0.5));
  float glow = 1.0 - smoothstep(0.0, 0.30, abs(plates - 0.5));
  vec3 color = mix(vec3(0.045, 0.006, 0.05), vec3(0.42, 0.02, 0.04), glow);
  color = mix(color, vec3(1.0, 0.30, 0.04), crack * crack * (0.55 + 0.45 * drift));
  gl_FragColor = vec4(color, 1.0);
  #include <colorspace_fragment>
}`;

/** The fiery bottom of the shaft. */
export function GlowingDeep({ width, y }: { width: number; y: number }) {
  // State keeps this object the same through re-renders. A new one on each render would start the
  // time again at 0.
  const [uniforms] = useState(() => ({ time: { value: 0 } }));
  useFrame((_, seconds) => {
    uniforms.time.value += seconds;
  }, frameOrder.environment);
  return (
    <mesh position-y={y} rotation-x={-Math.PI / 2}>
      <planeGeometry args={[width, width]} />
      <shaderMaterial args={[{ uniforms, vertexShader, fragmentShader }]} />
    </mesh>
  );
}
