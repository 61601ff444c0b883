import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { frameOrder } from '#runtime/realtime/arena/frameOrder.ts';

const vertexShader = `
varying vec2 place;
void main() {
  place = uv * 2.0 - 1.0;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Slow currents, waves that bend each other, with dark crust floating on them. */
const fragmentShader = `
uniform float time;
varying vec2 place;
void main() {
  vec2 at = place * 11.0;
  for (int i = 0; i < 4; i++) {
    at += 0.62 * vec2(sin(at.y * 1.25 + time * 0.45), cos(at.x * 1.15 - time * 0.35));
  }
  float flow = 0.5 + 0.5 * sin(at.x + at.y);
  float edge = smoothstep(0.55, 1.0, max(abs(place.x), abs(place.y)));
  float heat = flow * flow + 0.25 * edge;
  vec3 color = mix(vec3(0.10, 0.008, 0.07), vec3(0.85, 0.07, 0.03), smoothstep(0.05, 0.6, heat));
  color = mix(color, vec3(1.0, 0.55, 0.10), smoothstep(0.6, 1.05, heat));
  gl_FragColor = vec4(color, 1.0);
  #include <colorspace_fragment>
}`;

/** The fiery bottom of the shaft. */
export function GlowingDeep({ width, y }: { width: number; y: number }) {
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
