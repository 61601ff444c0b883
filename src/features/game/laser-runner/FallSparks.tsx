/*
 * Throws a burst of point sprites from the place where a runner vanishes. The random numbers are
 * fixed when the geometry is built, and the vertex shader computes each flight from them and the
 * age, so a frame updates only uniforms. A change of the runner from visible to hidden restarts
 * the age. Later bursts therefore repeat the same pattern until the colour changes.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  type Object3D,
  Points,
  ShaderMaterial,
} from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';

const sparkCount = 90;
/**
 * Also written into the shader with two decimals, so a finer value would be rounded there but not
 * in the frame loop.
 */
const burstSeconds = 0.9;

function createSparks(color: string) {
  const geometry = new BufferGeometry();
  // Four random numbers for each spark; the shader computes its flight from them.
  const chances = Float32Array.from({ length: sparkCount * 4 }, Math.random);
  // All zeros: the attribute tells three.js how many points to draw, and the shader never reads
  // it.
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(sparkCount * 3), 3));
  geometry.setAttribute('chance', new BufferAttribute(chances, 4));
  // The fastest spark rises at 4.5 a second; after 0.5 s it is 2.25 - 1.125 = 1.125 above its
  // start. Fading begins between 0.25 and 0.55 s, depending on chance.z, and ends for all at
  // burstSeconds. The point size converts a width of 0.09 to 0.23 world units into pixels at the
  // spark's depth.
  const material = new ShaderMaterial({
    uniforms: { age: { value: 0 }, screen: { value: 0 }, color: { value: new Color(color) } },
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    vertexShader: /* glsl */ `
      attribute vec4 chance;
      uniform float age;
      // Half of the canvas' height in pixels.
      uniform float screen;
      varying float life;
      varying float heat;
      void main() {
        float angle = chance.x * 6.2832;
        vec3 outwards = vec3(cos(angle), 0.0, sin(angle));
        vec3 start = outwards * 0.25 * chance.w + vec3(0.0, 0.15 + 1.45 * chance.y, 0.0);
        vec3 speed = outwards * (1.0 + 3.5 * chance.z) + vec3(0.0, 1.0 + 3.5 * chance.w, 0.0);
        vec3 place = start + speed * age - vec3(0.0, 4.5 * age * age, 0.0);
        place.y = max(0.03, place.y);
        life = 1.0 - smoothstep(0.25 + 0.3 * chance.z, ${burstSeconds.toFixed(2)}, age);
        heat = chance.y;
        vec4 seen = modelViewMatrix * vec4(place, 1.0);
        gl_Position = projectionMatrix * seen;
        gl_PointSize = (0.09 + 0.14 * chance.w) * life * projectionMatrix[1][1] * screen / -seen.z;
      }`,
    fragmentShader: /* glsl */ `
      uniform vec3 color;
      varying float life;
      varying float heat;
      void main() {
        float radius = length(gl_PointCoord - 0.5) * 2.0;
        float light = smoothstep(1.0, 0.0, radius);
        vec3 tint = mix(vec3(1.0, 0.1, 0.25), color, step(0.5, heat));
        gl_FragColor = vec4(mix(tint, vec3(1.0), light * light * 0.7), light * life);
        #include <colorspace_fragment>
      }`,
  });
  const points = new Points(geometry, material);
  // The bounds would be computed from the zero positions, a single point, and the burst could
  // vanish while its sparks are still in view.
  points.frustumCulled = false;
  points.visible = false;
  return points;
}

interface FallSparksProps {
  /** Hidden when the runner has fallen. */
  runner: RefObject<Object3D | null>;
  color: string;
}

/** Sparks fly where a runner disappears. */
export function FallSparks({ runner, color }: FallSparksProps) {
  const sparks = useMemo(() => createSparks(color), [color]);
  useEffect(
    () => () => {
      // An object passed through primitive is not disposed by React Three Fiber, so this must be
      // done when the colour changes or the component unmounts.
      sparks.geometry.dispose();
      sparks.material.dispose();
    },
    [sparks],
  );
  const age = useRef(burstSeconds);
  const wasVisible = useRef(false);

  useFrame(({ gl }, seconds) => {
    if (!runner.current) return;
    const { position, visible } = runner.current;
    // Advanced before the check, so a new burst is first drawn at age 0 and not one frame late.
    age.current += seconds;
    if (wasVisible.current && !visible) {
      age.current = 0;
      sparks.position.copy(position);
    }
    wasVisible.current = visible;
    sparks.visible = age.current < burstSeconds;
    // Hidden sparks need no uniforms; they are set again in the very frame that shows them.
    if (!sparks.visible) return;
    const { age: shownAge, screen } = sparks.material.uniforms;
    if (shownAge) shownAge.value = age.current;
    // The drawing buffer's height, not the CSS height, because gl_PointSize counts buffer pixels.
    if (screen) screen.value = gl.domElement.height / 2;
  }, frameOrder.environment);

  return <primitive object={sparks} />;
}
