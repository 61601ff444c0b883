/*
 * Renders one character with a chosen skin, clip, camera and quality, either playing or frozen at
 * a moment. The query string is the source of the whole view: the controls write to it, and the
 * scene reads the view back from it. Once a query has been rendered for a few frames, it is copied
 * to the canvas as `data-shown`, so a script that changes the query can wait for that value before
 * it takes a picture.
 */
import { Canvas, useFrame, useThree } from '@react-three/fiber';
import { Suspense, useEffect, useLayoutEffect, useRef } from 'react';
import type { Group } from 'three';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { Effect } from './characters/Effect.tsx';
import { Person } from './characters/Person.tsx';
import { type Choice, changeView, choices, isSeated, readView, useQuery } from './characters/view.ts';

type Point = [x: number, y: number, z: number];

/** Position and target of a camera for a character at the origin that faces +z, and its field of view in degrees. */
type Shot = [from: Point, to: Point, fov: number];

/**
 * `View` looks a shot up by the name of the camera without a fallback, so both tables need an
 * entry for each camera that can be chosen. In `table`, `own` and `aim` the target lies 4 units
 * further along z than the camera, as in `own` from -0.5 to 3.5. For a seated character these
 * three move by -0.6, which gives -1.1 and 2.9.
 */
const standingShots: Record<string, Shot> = {
  front: [[0.7, 1.25, 3.4], [0, 0.86, 0], 34],
  side: [[3.5, 1.1, 0.2], [0, 0.86, 0], 34],
  back: [[-0.7, 1.25, -3.4], [0, 0.86, 0], 34],
  table: [[0, 1.3, 1.7], [0, 1, -2.3], 90],
  own: [[0, 1.3, -0.5], [0, 1, 3.5], 90],
  aim: [[0, 1.3, -0.7], [0, 1, 3.3], 90],
  turn: [[0, 1.8, -1.3], [0, 0.95, 0], 60],
};

/** For a character behind the table, whose centre is the origin. The last four are the players' cameras. */
const seatedShots: Record<string, Shot> = {
  front: [[0.8, 1.8, 1.5], [0, 1.02, -0.85], 34],
  side: [[2.4, 1.15, -0.6], [0, 0.9, -0.6], 34],
  back: [[-0.8, 1.8, -3.2], [0, 0.95, -0.7], 34],
  table: [[0, 1.3, 1.1], [0, 1, -2.9], 90],
  own: [[0, 1.3, -1.1], [0, 1, 2.9], 90],
  aim: [[0, 1.3, -1.3], [0, 1, 2.7], 90],
  turn: [[0, 1.8, -1.3], [0, 0.95, 0], 60],
};

function View({ camera, shots }: { camera: string; shots: Record<string, Shot> }) {
  const eye = useThree((state) => state.camera);
  // A layout effect places the camera as part of the commit, ahead of the passive effect in
  // `ShownSignal` that starts counting frames.
  useLayoutEffect(() => {
    const [from, to, fov] = shots[camera]!;
    eye.position.set(...from);
    // Has to follow the position, because the rotation is computed from where the camera stands.
    eye.lookAt(...to);
    // Only a perspective camera has `fov`; the test also narrows the type for the compiler.
    if ('fov' in eye) eye.fov = fov;
    // Three.js does not apply a changed field of view until the projection matrix is computed
    // again.
    eye.updateProjectionMatrix();
  }, [eye, camera, shots]);
  return null;
}

/** At a fixed moment this many frames are rendered: the first one measures where the hands rest. */
const settlingFrames = 3;

/** Tells scripts which query the page has rendered. */
function ShownSignal({ query }: { query: string }) {
  const canvas = useThree(({ gl }) => gl.domElement);
  const invalidate = useThree((state) => state.invalidate);
  // A ref and not state, as counting must not cause a React render in each frame.
  const rendered = useRef({ query, frames: 0 });
  // A new query starts the count again. With the `demand` frame loop nothing else guarantees
  // further frames, so the effect requests as many as the signal waits for.
  useEffect(() => {
    rendered.current = { query, frames: 0 };
    invalidate(settlingFrames);
  }, [invalidate, query]);
  useFrame(() => {
    rendered.current.frames += 1;
    // Equality writes the attribute once per query, although the count goes on while a clip plays.
    // Until then the canvas still carries the previous query, so a script has to compare the value
    // and not just its presence.
    if (rendered.current.frames === settlingFrames) canvas.dataset.shown = rendered.current.query;
  });
  return null;
}

/**
 * The options have no `value` attribute, so the browser reports their text, which is the choice
 * itself.
 */
function Chooser({ name, value }: { name: Choice; value: string }) {
  return (
    <select aria-label={name} value={value} onChange={(event) => changeView(name, event.target.value)}>
      {choices[name].map((choice) => (
        <option key={choice}>{choice}</option>
      ))}
    </select>
  );
}

/** Any character with any clip, rendered as in the games. */
export function CharactersScene() {
  const query = useQuery();
  // A `moment` of null means that the clip plays. Clearing the checkbox sets it to 0, and moving
  // the slider also freezes the clip.
  const view = readView(query);
  // One ref is handed to both the person and the effect, which lets them refer to the same group.
  const muzzle = useRef<Group>(null);
  // The canvas is keyed by quality because antialiasing is fixed when a WebGL context is created,
  // so another quality needs a new canvas. That one has no `data-shown` until its own frames are
  // counted. The preserved drawing buffer keeps the picture readable after a frame has ended.
  const profile = getGraphicsProfile(view.quality);
  return (
    <main dir="ltr" className="flex h-dvh flex-col bg-[#dfe7ef] text-sm text-[#222]">
      <div className="flex flex-wrap gap-2 p-2">
        <Chooser name="skin" value={view.skin} />
        <Chooser name="clip" value={view.clip} />
        <Chooser name="camera" value={view.camera} />
        <Chooser name="patch" value={view.patch} />
        <Chooser name="quality" value={view.quality} />
        <label>
          <input
            type="checkbox"
            checked={view.moment === null}
            onChange={(event) => changeView('moment', event.target.checked ? null : '0')}
          />
          play
        </label>
        <input
          type="range"
          aria-label="moment"
          min={0}
          max={1}
          step={0.01}
          value={view.moment ?? 0}
          onChange={(event) => changeView('moment', event.target.value)}
        />
      </div>
      <div className="min-h-0 flex-1">
        <Canvas
          key={view.quality}
          frameloop={view.moment === null ? 'always' : 'demand'}
          shadows={profile.shadows}
          dpr={profile.dpr}
          gl={{ antialias: profile.antialias, preserveDrawingBuffer: true }}
        >
          <color attach="background" args={[view.effect === 'none' ? '#c4d3e0' : '#4a4660']} />
          <hemisphereLight args={['#ffffff', '#b9a58f', profile.boostFillLight ? 2.2 : 1.5]} />
          <directionalLight
            position={[-2, 4, 3]}
            intensity={2.2}
            castShadow={profile.shadows}
            shadow-mapSize={profile.shadowMapSize}
            shadow-normalBias={0.03}
          />
          <View camera={view.camera} shots={isSeated(view) ? seatedShots : standingShots} />
          <mesh rotation-x={-Math.PI / 2} receiveShadow>
            <circleGeometry args={[3, 48]} />
            <meshStandardMaterial color="#c9d3c0" />
          </mesh>
          <Suspense fallback={null}>
            <Person view={view} muzzle={muzzle} />
            <Effect view={view} muzzle={muzzle} />
            <ShownSignal query={query} />
          </Suspense>
        </Canvas>
      </div>
    </main>
  );
}
