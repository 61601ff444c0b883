import { Canvas, useFrame, useThree } from '@react-three/fiber';
import { Suspense, useLayoutEffect, useRef } from 'react';
import { getGraphicsProfile } from '#core/settings/graphics.ts';
import { Furniture } from './characters/Furniture.tsx';
import { Person } from './characters/Person.tsx';
import { type Choice, changeView, choices, readView, useQuery } from './characters/view.ts';

const surfaceHeight = 0.79;
/** Seated characters stand this far from the table's centre. */
const seatDistance = 0.6;
const seatedClips = /^(idle|idlegun|shoot.*|die|pickupgun|putdowngun|peekshell)$/i;

type Point = [x: number, y: number, z: number];

/** Where a camera stands and looks, for a character at the origin that faces +z; its field of view in degrees. */
type Shot = [from: Point, to: Point, fov: number];

const standingShots: Record<string, Shot> = {
  front: [[0.7, 1.25, 3.4], [0, 0.86, 0], 34],
  side: [[3.5, 1.1, 0.2], [0, 0.86, 0], 34],
  back: [[-0.7, 1.25, -3.4], [0, 0.86, 0], 34],
  table: [[0, 1.3, 1.7], [0, 1, -2], 90],
  own: [[0, 1.3, -0.5], [0, 1, 3.5], 90],
};

/** Closer, and over the table. */
const seatedShots: Record<string, Shot> = {
  ...standingShots,
  front: [[0.8, 1.7, 2.2], [0, 0.95, -0.2], 34],
  side: [[2.6, 1.2, 0.2], [0, 0.9, 0], 34],
  back: [[-0.8, 1.7, -2.8], [0, 0.9, -0.3], 34],
};

function View({ camera, isSeated }: { camera: string; isSeated: boolean }) {
  const eye = useThree((state) => state.camera);
  useLayoutEffect(() => {
    const [from, to, fov] = (isSeated ? seatedShots : standingShots)[camera]!;
    eye.position.set(...from);
    eye.lookAt(...to);
    if ('fov' in eye) eye.fov = fov;
    eye.updateProjectionMatrix();
  }, [eye, camera, isSeated]);
  return null;
}

/** Tells scripts which address is drawn. */
function ShownSignal({ query }: { query: string }) {
  const canvas = useThree(({ gl }) => gl.domElement);
  const frames = useRef({ query: '', count: 0 });
  useFrame(() => {
    if (frames.current.query !== query) frames.current = { query, count: 0 };
    frames.current.count += 1;
    if (frames.current.count > 2) canvas.dataset.shown = query;
  });
  return null;
}

function Chooser({ name, value }: { name: Choice; value: string }) {
  return (
    <select aria-label={name} value={value} onChange={(event) => changeView(name, event.target.value)}>
      {choices[name].map((choice) => (
        <option key={choice}>{choice}</option>
      ))}
    </select>
  );
}

/** Any character with any clip, as the games show it. */
export function CharactersScene() {
  const query = useQuery();
  const view = readView(query);
  const profile = getGraphicsProfile(view.quality);
  const isSeated = seatedClips.test(view.clip);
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
          shadows={profile.shadows}
          dpr={profile.dpr}
          gl={{ antialias: profile.antialias, preserveDrawingBuffer: true }}
        >
          <hemisphereLight args={['#ffffff', '#b9a58f', profile.boostFillLight ? 2.2 : 1.5]} />
          <directionalLight
            position={[-2, 4, 3]}
            intensity={2.2}
            castShadow={profile.shadows}
            shadow-mapSize={profile.shadowMapSize}
            shadow-normalBias={0.03}
          />
          <View camera={view.camera} isSeated={isSeated} />
          <mesh rotation-x={-Math.PI / 2} receiveShadow>
            <circleGeometry args={[3, 48]} />
            <meshStandardMaterial color="#c9d3c0" />
          </mesh>
          {isSeated && (
            <group position-z={seatDistance}>
              <Furniture surfaceHeight={surfaceHeight} />
            </group>
          )}
          <Suspense fallback={null}>
            <Person {...view} />
            <ShownSignal query={query} />
          </Suspense>
        </Canvas>
      </div>
    </main>
  );
}
