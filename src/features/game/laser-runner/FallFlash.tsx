/*
 * Draws a short additive burst on a plane when a runner vanishes. Each frame compares the runner's
 * visibility with that of the frame before; a change from visible to hidden moves the plane there
 * and restarts its age. The shader derives the whole picture from that age, so nothing else is
 * animated.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import { AdditiveBlending, type Mesh, type Object3D, ShaderMaterial } from 'three';
import { frameOrder } from '#runtime/realtime/arena/frameOrder.ts';

const flashSeconds = 0.7;

/**
 * The front slows as it spreads: at age 0.5 it is 1 - 0.5 ** 3 = 0.875, so the ring's radius is
 * about 0.74 of the plane's half width. The last smoothstep fades the light before the plane's
 * edge, which would otherwise show.
 */
const createFlash = () =>
  new ShaderMaterial({
    uniforms: { age: { value: 0 } },
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    vertexShader: /* glsl */ `
      varying vec2 place;
      void main() {
        place = uv * 2.0 - 1.0;
        gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
      }`,
    fragmentShader: /* glsl */ `
      uniform float age;
      varying vec2 place;
      void main() {
        float radius = length(place);
        float rays = 0.5 + 0.5 * cos(atan(place.y, place.x) * 14.0);
        float front = 1.0 - pow(1.0 - age, 3.0);
        float ring = exp(-pow((radius - front * 0.85) * 11.0, 2.0));
        float sparks = rays * rays * smoothstep(front, front * 0.4, radius) * smoothstep(0.0, 0.25, radius);
        float core = exp(-radius * 7.0) * (1.0 - age);
        float light = (ring + sparks * 0.8 + core * 2.0) * (1.0 - age) * smoothstep(1.0, 0.8, radius);
        gl_FragColor = vec4(mix(vec3(1.0, 0.045, 0.19), vec3(1.0, 0.8, 0.85), core), light);
        #include <colorspace_fragment>
      }`,
  });

interface FallFlashProps {
  /** Hidden when the runner has fallen. */
  runner: RefObject<Object3D | null>;
}

/** Bursts where a runner disappears. */
export function FallFlash({ runner }: FallFlashProps) {
  const mesh = useRef<Mesh>(null);
  const flash = useMemo(createFlash, []);
  useEffect(() => () => flash.dispose(), [flash]);
  // Starts at the full length, so no flash appears on mounting.
  const age = useRef(flashSeconds);
  const wasVisible = useRef(false);

  useFrame((_, seconds) => {
    if (!mesh.current || !runner.current) return;
    const { position, visible } = runner.current;
    if (wasVisible.current && !visible) {
      age.current = 0;
      // Only x follows the runner; height and depth are fixed. The value is local to the runner's
      // parent, so the mesh needs the same parent space.
      mesh.current.position.set(position.x, 1, 0);
    } else {
      age.current += seconds;
    }
    wasVisible.current = visible;
    mesh.current.visible = age.current < flashSeconds;
    // Seconds become a share from 0 to 1: 0.35 of 0.7 gives 0.5.
    if (flash.uniforms.age) flash.uniforms.age.value = Math.min(1, age.current / flashSeconds);
  }, frameOrder.environment);

  return (
    <mesh ref={mesh} visible={false} material={flash}>
      <planeGeometry args={[5, 5]} />
    </mesh>
  );
}
