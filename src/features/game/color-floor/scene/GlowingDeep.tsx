import { useFrame } from '@react-three/fiber';
import { useState } from 'react';
import { frameOrder } from '#runtime/realtime/arena/frameOrder.ts';

const vertexShader = `
varying vec2 place;
void main() {
  place = uv * 2.0 - 1.0;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}`;

/** Slow currents: waves that bend each other. */
const fragmentShader = `
uniform float time;
varying vec2 place;
void main() {
  vec2 at = place * 5.0;
  for (int i = 0; i < 3; i++) {
    at += 0.7 * vec2(sin(at.y * 1.3 + time * 0.5), cos(at.x * 1.1 - time * 0.4));
  }
  float heat = 0.5 + 0.5 * sin(at.x + at.y);
  heat *= heat;
  float edge = max(abs(place.x), abs(place.y));
  vec3 color = mix(vec3(0.25, 0.01, 0.10), vec3(1.0, 0.16, 0.05), heat);
  color = mix(color, vec3(1.0, 0.72, 0.22), smoothstep(0.7, 1.0, heat));
  gl_FragColor = vec4(color * (0.75 + 0.5 * smoothstep(0.7, 1.0, edge)), 1.0);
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
