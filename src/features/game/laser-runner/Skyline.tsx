/*
 * Paints the night sky, moon and city behind the course, and the same scene upside down below the
 * ground as its reflection. Two planes meet at ground level, each with a shader that computes the
 * whole picture from the position, without textures. Nothing in it depends on the match or the
 * time; the one thing that changes per frame is the group's x, which follows the camera.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { type Group, ShaderMaterial } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';

/**
 * In units, centred on the group: the picture reaches 130 to each side. The fine detail is
 * computed per pixel, so a wider plane shows more city and does not stretch it.
 */
const width = 260;
/**
 * Also written into the shaders, with `toFixed` because GLSL needs the decimal point in a float:
 * 90 becomes 90.0. The gradient and the stars scale with it, as stars fade in from a fifth to half
 * of the height, 18 to 45 units. The moon and roofs have fixed sizes.
 */
const height = 90;

/** A city of domes and minarets at night, drawn on one plane. */
const createSky = (isReflection: boolean) =>
  new ShaderMaterial({
    defines: isReflection ? { REFLECTION: '' } : {},
    depthWrite: false,
    toneMapped: false,
    vertexShader: /* glsl */ `
      varying vec2 place;
      void main() {
        place = position.xy + vec2(0.0, ${(height / 2).toFixed(1)});
        gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
      }`,
    fragmentShader: /* glsl */ `
      varying vec2 place;

      float random(vec2 seed) {
        return fract(sin(dot(seed, vec2(12.9898, 78.233))) * 43758.5453);
      }

      // Height of the roofs: each block has a house, a dome or a minaret.
      float roof(float x, float block, float tall, float seed) {
        float number = floor(x / block);
        float across = (fract(x / block) - 0.5) * 2.0;
        float kind = random(vec2(number, seed));
        float top = tall * (0.35 + 0.5 * random(vec2(number, seed + 1.0)));
        if (kind < 0.3) {
          float r = abs(across) / 0.8;
          float onion = r < 1.0 ? sqrt(1.0 - r * r) * 0.34 * block + exp(-r * 9.0) * 0.22 * block : 0.0;
          return top * 0.7 + onion;
        }
        if (kind < 0.5) {
          float tower = step(abs(across), 0.13) * tall * 1.35;
          float balcony = step(abs(across), 0.22) * tall * 1.12;
          float tip = max(0.0, 1.0 - abs(across) / 0.13) * block * 0.3;
          return max(max(tower + tip, balcony), top * 0.45);
        }
        return top * 0.8;
      }

      void main() {
        float up = place.y / ${height.toFixed(1)};
        vec3 color = mix(vec3(0.2, 0.05, 0.26), vec3(0.012, 0.016, 0.06), smoothstep(0.0, 0.5, up));
        color += vec3(0.6, 0.16, 0.3) * exp(-up * 13.0) * exp(-abs(place.x) * 0.012);

        // The moon behind the city.
        float moon = length(place - vec2(0.0, 17.0));
        #ifdef REFLECTION
          // Wet stone draws its light out to a long streak.
          color += vec3(0.8, 0.35, 0.4) * exp(-place.x * place.x * 0.02) * exp(-up * 3.0) * 0.5;
        #else
          vec3 face = mix(vec3(1.0, 0.42, 0.4), vec3(1.0, 0.83, 0.6), smoothstep(8.0, 27.0, place.y));
          color = mix(color, face, smoothstep(10.2, 9.9, moon));
          color += vec3(0.27, 0.09, 0.1) * exp(-max(0.0, moon - 10.0) * 0.16);
        #endif

        vec2 cell = floor(place / 1.6);
        vec2 spot = fract(place / 1.6) - 0.5;
        float star = step(0.972, random(cell)) * smoothstep(0.16, 0.02, length(spot));
        color += star * step(12.0, moon) * smoothstep(0.2, 0.5, up) * random(cell + 3.0);

        float far = roof(place.x + 3.0, 8.0, 9.0, 7.0);
        color = mix(color, vec3(0.15, 0.05, 0.24), smoothstep(far + 0.1, far - 0.1, place.y));
        float near = roof(place.x, 12.0, 7.0, 2.0);
        float isNear = smoothstep(near + 0.1, near - 0.1, place.y);
        vec2 window = floor(place / vec2(0.8, 1.0));
        vec2 inWindow = abs(fract(place / vec2(0.8, 1.0)) - 0.5);
        float lit = step(0.86, random(window)) * step(inWindow.x, 0.22) * step(inWindow.y, 0.28);
        color = mix(color, vec3(0.035, 0.022, 0.1) + lit * step(place.y, near - 1.2) * vec3(0.9, 0.55, 0.2), isNear);
        gl_FragColor = vec4(color, 1.0);
        #include <colorspace_fragment>
      }`,
  });

/** Stays behind the road's end, wherever the camera goes. */
export function Skyline() {
  const group = useRef<Group>(null);
  // The order matters: index 0 is the upright sky and index 1 the reflection, which has a streak
  // of light in place of the moon's disc.
  const skies = useMemo(() => [createSky(false), createSky(true)], []);
  // The materials are made by hand and live as long as the component, so they are disposed of with
  // it.
  useEffect(
    () => () => {
      for (const sky of skies) sky.dispose();
    },
    [skies],
  );
  useFrame(({ camera }) => {
    // Following by nine tenths leaves a slight parallax: when the camera moves 10 units, the city
    // moves 9 and seems to shift by 1. It also keeps the plane's side edges from coming into view
    // on a course with many tracks.
    if (group.current) group.current.position.x = camera.position.x * 0.9;
  }, frameOrder.environment);
  return (
    <group ref={group}>
      {skies.map((sky, index) => {
        // The sign does three jobs: it is the key, it puts the plane's centre at 45 or -45 so that
        // both touch at y = 0, and as a scale it turns the second one over. The shader measures
        // from the unscaled position, so its height 0 is the shared edge in both. The low render
        // order draws the skies before the road, which is blended over them.
        const up = index === 0 ? 1 : -1;
        return (
          <mesh key={up} position={[0, (up * height) / 2, -114]} scale-y={up} renderOrder={-5} material={sky}>
            <planeGeometry args={[width, height]} />
          </mesh>
        );
      })}
    </group>
  );
}
