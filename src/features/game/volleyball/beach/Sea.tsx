/*
 * Draws the water as one large flat plane whose look comes wholly from its shaders. The vertex
 * shader hands on the place in the world and the distance to the eye; the fragment shader turns
 * these into depth colour, ripples, foam and haze. The only thing that changes from frame to frame
 * is the `seconds` uniform.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo } from 'react';
import { Color, ShaderMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { horizonColor } from './Sky.tsx';
import { seaLevel, shoreDistanceShader } from './shore.ts';

/**
 * Patterns follow the world's x and z and not the plane's own coordinates, so that they fit the
 * shore, whose distance is measured in the same place.
 */
const vertexShader = /* glsl */ `
  varying vec2 place;
  varying float distanceToEye;
  void main() {
    vec4 world = modelMatrix * vec4(position, 1.0);
    place = world.xz;
    vec4 seen = viewMatrix * world;
    distanceToEye = -seen.z;
    gl_Position = projectionMatrix * seen;
  }
`;

/**
 * Colour goes from shallow to deep over 16 units from the shore, half and half at 8. Ripples
 * weaken with distance to the eye, down to 0.35 of their strength. The shore line sways by 0.35
 * about every 8 seconds, with up to 0.24 of raggedness on top. Haze comes last, over the foam too:
 * a shader material takes no part in the scene's fog by default, so it blends to the horizon
 * colour itself, fully at 88 units.
 */
const fragmentShader = /* glsl */ `
  uniform float seconds;
  uniform vec3 shallow;
  uniform vec3 deep;
  uniform vec3 foam;
  uniform vec3 horizon;
  varying vec2 place;
  varying float distanceToEye;
  ${shoreDistanceShader}

  // Bright lines between soft cells, as light draws them on shallow water.
  float ripples(vec2 p) {
    p += 0.6 * vec2(sin(p.y * 0.9 + seconds * 0.7), cos(p.x * 0.8 - seconds * 0.6));
    float net = sin(p.x * 1.3 + sin(p.y * 1.1 + seconds)) * sin(p.y * 1.4 + sin(p.x * 1.2 - seconds * 0.8));
    return 1.0 - smoothstep(0.0, 0.22, abs(net));
  }

  void main() {
    float far = shoreDistance(place);
    vec3 color = mix(shallow, deep, smoothstep(0.0, 16.0, far));
    float near = 1.0 - smoothstep(12.0, 45.0, distanceToEye);
    color += ripples(place) * 0.13 * (0.35 + 0.65 * near);
    // Two lines of foam that run up the sand in turn.
    float wave = 0.35 * sin(seconds * 0.8 + place.x * 0.25 + place.y * 0.2);
    float ragged = 0.12 * sin(place.x * 3.1 + seconds) + 0.12 * sin(place.y * 3.7 - seconds * 0.7);
    float line = far + wave + ragged;
    float white = smoothstep(0.75, 0.35, line) + 0.55 * smoothstep(0.22, 0.0, abs(line - 1.9));
    color = mix(color, foam, clamp(white, 0.0, 1.0) * 0.85);
    color = mix(color, horizon, smoothstep(38.0, 88.0, distanceToEye));
    gl_FragColor = vec4(color, 1.0);
    #include <colorspace_fragment>
  }
`;

export function Sea() {
  // Kept for the life of the component, as a new material at each render would have to set up its
  // uniforms again.
  const material = useMemo(
    () =>
      new ShaderMaterial({
        vertexShader,
        fragmentShader,
        uniforms: {
          seconds: { value: 0 },
          shallow: { value: new Color('#4fd6d0') },
          deep: { value: new Color('#1583c4') },
          foam: { value: new Color('#f7fffb') },
          horizon: { value: new Color(horizonColor) },
        },
      }),
    [],
  );
  useEffect(() => () => material.dispose(), [material]);
  useFrame(({ clock }) => {
    const { seconds } = material.uniforms;
    // Three.js reads uniform values at each draw, so setting the number is enough.
    if (seconds) seconds.value = clock.elapsedTime;
  }, frameOrder.environment);
  return (
    <mesh rotation-x={-Math.PI / 2} position-y={seaLevel} material={material}>
      <planeGeometry args={[180, 180]} />
    </mesh>
  );
}
