/*
 * Draws the road as one still plane whose shader paints slabs, lane lines and the glow of the next
 * wave. Nothing in the mesh moves: each frame turns the clock's time into a distance and writes it
 * to the uniforms, and the pattern slides towards the camera. The surface is partly transparent,
 * more so at flat angles, which lets what lies below the ground show as a reflection; painted
 * lines stay more opaque. `Gates` gets the same run and clock.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo } from 'react';
import { Color, ShaderMaterial, UniformsLib, UniformsUtils } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { runnerDistance, trackWidth, waveSpacing } from '#rules/laser-runner/course.ts';
import { trackCenterX } from '#rules/laser-runner/runner.ts';
import type { CourseClock } from './courseClock.ts';
import { Gates } from './Gates.tsx';
import type { LiveRun } from './liveRun.ts';

/**
 * Along z, in units. Centred at -48, the plane reaches from 22, behind the camera, to -118.
 */
const length = 140;

/** Polished like a mirror, so that the lights shine through from the copies below it. */
const createSurface = () =>
  new ShaderMaterial({
    uniforms: UniformsUtils.merge([
      UniformsLib.fog,
      {
        distance: { value: 0 },
        /** Half of the width of all tracks. */
        edge: { value: 0 },
        /** The middle of the track that the camera follows; far away when nobody runs. */
        watchedX: { value: 1000 },
        /** Distance to the next wave. */
        nextWave: { value: waveSpacing },
        line: { value: new Color('#7fd8ff') },
      },
    ]),
    transparent: true,
    fog: true,
    toneMapped: false,
    vertexShader: /* glsl */ `
      #include <fog_pars_vertex>
      varying vec3 place;
      void main() {
        place = (modelMatrix * vec4(position, 1.0)).xyz;
        vec4 mvPosition = viewMatrix * vec4(place, 1.0);
        gl_Position = projectionMatrix * mvPosition;
        #include <fog_vertex>
      }`,
    fragmentShader: /* glsl */ `
      #include <fog_pars_fragment>
      uniform float distance, edge, watchedX, nextWave;
      uniform vec3 line;
      varying vec3 place;

      // A line of this half width with soft edges, however far away.
      float stroke(float offset, float halfWidth) {
        float blur = fwidth(offset) + 0.01;
        float wide = max(halfWidth, blur * 0.5);
        return (halfWidth / wide) * (1.0 - smoothstep(wide - blur * 0.5, wide + blur * 0.5, abs(offset)));
      }

      void main() {
        float along = distance - place.z;
        float isTrack = step(abs(place.x), edge);
        float track = mod(place.x + edge, ${trackWidth.toFixed(2)}) - ${(trackWidth / 2).toFixed(3)};
        float isWatched = step(abs(place.x - watchedX), ${(trackWidth / 2).toFixed(3)});

        // Slabs, alternately a little lighter.
        float slab = mod(floor(along / 3.0), 2.0);
        vec3 color = mix(vec3(0.012, 0.016, 0.05), vec3(0.02, 0.026, 0.075), slab * isTrack);
        color += isWatched * vec3(0.008, 0.035, 0.06);

        float border = stroke(abs(track) - ${(trackWidth / 2).toFixed(3)}, 0.05) * step(abs(place.x), edge + 0.06);
        float dash = step(0.45, fract(along / 3.0));
        float lane = stroke(abs(track) - ${(trackWidth / 6).toFixed(3)}, 0.022) * isTrack * dash;
        float cross = stroke(mod(along + 4.5, 9.0) - 4.5, 0.035) * isTrack;
        float light = border * 0.9 + lane * (0.3 + 0.35 * isWatched) + cross * 0.16;
        color += line * light;

        // The next wave's light on the road.
        float near = place.z + nextWave;
        color += vec3(0.5, 0.01, 0.08) * isTrack * exp(-0.55 * abs(near)) * 0.5;

        vec3 toEye = normalize(cameraPosition - place);
        float mirror = 0.16 + 0.5 * pow(1.0 - abs(toEye.y), 4.0);
        gl_FragColor = vec4(color, max(1.0 - mirror, light));
        #include <colorspace_fragment>
        #include <fog_fragment>
      }`,
  });

interface RoadProps {
  run: LiveRun;
  clock: CourseClock;
  /** No more waves come. */
  isOver: boolean;
}

export function Road({ run, clock, isOver }: RoadProps) {
  // Made once and then changed through its uniforms, since a new material for each render would
  // have to be set up again. The track width is written into the shader's text, while the number
  // of tracks arrives as `edge`.
  const surface = useMemo(createSurface, []);
  // Three.js does not free a material's GPU resources by itself, so this happens when the road
  // unmounts.
  useEffect(() => () => surface.dispose(), [surface]);
  // Read while rendering, so the plane's size follows `count` only when the component renders
  // again; the frame callback below reads it from here too.
  const { count } = run.data;

  useFrame(() => {
    const { startsAt } = run.data;
    const distance = runnerDistance(clock.now() - startsAt);
    const { watched } = run;
    const { uniforms } = surface;
    // Uniforms are looked up by name, and an unknown name is passed over silently. A renamed
    // uniform must be renamed here as well.
    const set = (name: string, value: number) => {
      const uniform = uniforms[name];
      if (uniform) uniform.value = value;
    };
    // The slabs repeat after 6 units, dashes after 3 and cross lines after 9, so 18 holds whole
    // periods of all three. A distance of 40 becomes 4 and looks the same, while the shader keeps
    // small numbers and their precision. A new pattern must also divide 18.
    set('distance', distance % 18);
    // The tracks lie evenly around x = 0, so one half width bounds both sides.
    set('edge', (count * trackWidth) / 2);
    // At 1000 no part of the plane is within half a track of it, so no track is highlighted.
    set('watchedX', watched ? trackCenterX(watched.track, count) : 1000);
    // Counts down from `waveSpacing` towards 0 and starts again as a wave reaches the runners at z
    // = 0. The glow lies at z = -nextWave; 1000 puts it so far beyond the road that it fades to
    // nothing.
    set('nextWave', isOver ? 1000 : waveSpacing - (distance % waveSpacing));
  }, frameOrder.environment);

  // The plane is 14 units wider than the tracks, 7 on each side, so plain ground continues beyond
  // the outer borders.
  return (
    <>
      <mesh rotation-x={-Math.PI / 2} position-z={-48} renderOrder={-1} material={surface}>
        <planeGeometry args={[count * trackWidth + 14, length]} />
      </mesh>
      <Gates run={run} clock={clock} halfWidth={(count * trackWidth) / 2 + 2.4} />
    </>
  );
}
