/*
 * Lights the disco and colours its floor from the music's levels. React builds the lights once,
 * and from then on the frame callback writes positions, colours and intensities straight to the
 * three.js objects, without rendering again. Floor and podium share one material and one tile
 * picture, so they glow and change together. The refs keep what must last from frame to frame: the
 * smoothed energy and the time of the last tile change.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { BoxGeometry, Color, MeshStandardMaterial, type PointLight } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { usePaintedTexture } from '#board-kit/realtime/arena/usePaintedTexture.ts';
import type { GraphicsProfile } from '#core/settings/graphics.ts';
import { podium } from './dancerPlaces.ts';
import { paintTiles, tilesAcross } from './discoPictures.ts';
import { readDiscoMusicLevels } from './music.ts';

export const discoLightColors = ['#ff2bd6', '#2bfff2', '#ffe600', '#ff4d1a', '#7a3cff', '#39ff14'];

/** Factor of the steady lights, which show the faces between two beats. */
const steady = 5;

const darkFloor = new Color('#12081c');
/**
 * Scratch colours, overwritten in each frame before they are read, which saves making new ones.
 * Nothing may rely on their value between frames.
 */
const firstHue = new Color();
const secondHue = new Color();

const floorRadius = 7.5;
/** Width of a tile in units. */
const tileWidth = 0.7;
/** A beat at which the tiles change places, and the shortest time between two changes in seconds. */
const strongHit = 0.6;
const tileChangeSeconds = 0.3;

/** The podium, with tiles as large as those of the floor. */
function createStep() {
  // A box stretches the whole picture over each face. Here the coordinates shrink to the face's
  // share of the floor's diameter: a width of 2 becomes 2 / 15, and with the floor's repeat that
  // shows 2.86 tiles, which is 2 / 0.7. The normal tells which sides a face has: those facing
  // sideways are as wide as the podium is deep, and the top and bottom are that deep as well.
  const { depth, height, width } = podium;
  const step = new BoxGeometry(width, height, depth);
  const normal = step.getAttribute('normal');
  const uv = step.getAttribute('uv');
  for (let corner = 0; corner < uv.count; corner += 1) {
    const across = normal.getX(corner) ? depth : width;
    const up = normal.getY(corner) ? depth : height;
    uv.setXY(
      corner,
      (uv.getX(corner) * across) / (2 * floorRadius),
      (uv.getY(corner) * up) / (2 * floorRadius),
    );
  }
  return step;
}

interface DiscoLightsProps {
  profile: GraphicsProfile;
  hasPodium: boolean;
}

/** Lights and floor of the disco, which follow the music. */
export function DiscoLights({ profile, hasPodium }: DiscoLightsProps) {
  const { boostFillLight, discoLightCount, groundSegments, shadowMapSize, shadows } = profile;
  const lights = useRef<(PointLight | null)[]>([]);
  const center = useRef<PointLight>(null);
  const tiles = usePaintedTexture(paintTiles);
  const floor = useMemo(() => {
    // The picture holds 8 tiles of 0.7, so it covers 5.6 units and repeats 15 / 5.6, about 2.68
    // times, across the floor.
    tiles.repeat.setScalar((2 * floorRadius) / (tilesAcross * tileWidth));
    return new MeshStandardMaterial({ emissiveMap: tiles, roughness: 0.35, metalness: 0.55 });
  }, [tiles]);
  useEffect(() => () => floor.dispose(), [floor]);
  const step = useMemo(createStep, []);
  // A primitive is not disposed by React Three Fiber, so the geometry made by hand is freed by
  // hand.
  useEffect(() => () => step.dispose(), [step]);
  const changedAt = useRef(0);
  const smoothEnergy = useRef(0);
  // A count above the length of the list gives no more lights than there are colours.
  const colors = useMemo(() => discoLightColors.slice(0, discoLightCount), [discoLightCount]);

  useFrame(({ clock }) => {
    const time = clock.elapsedTime;
    const { energy: latest, hit } = readDiscoMusicLevels();
    // Closes 55 percent of the gap in each frame: a jump from 0 to 1 shows as 0.55 and then about
    // 0.8. The hit stays unsmoothed, so that beats remain sharp.
    smoothEnergy.current += (latest - smoothEnergy.current) * 0.55;
    const energy = smoothEnergy.current;
    // Squaring keeps weak hits dim: 0.5 gives 2.5, a full hit 10.
    const flash = 10 * hit ** 2;

    for (const [index, light] of lights.current.entries()) {
      if (!light) continue;
      // Each light has its own speed and starting angle, so they never circle as one block.
      const turn = time * (2.4 + 0.35 * index) + 1.1 * index;
      const radius = 2 + 0.55 * Math.sin(0.9 * turn);
      light.position.set(
        radius * Math.cos(turn),
        1.5 + 0.4 * Math.sin(2.2 * turn) + 0.55 * hit,
        0.75 * radius * Math.sin(1.1 * turn) - 0.2,
      );
      // The wave's factor stays between 0.2 and 1.2, so the intensity cannot fall below zero. The
      // remainder by 3 makes neighbouring lights flash with different strength.
      light.intensity =
        (0.35 + 2.2 * energy) * (0.7 + 0.5 * Math.sin(3.2 * turn)) + flash * (1.1 + 0.35 * (index % 3));
      light.distance = 9 + 8 * energy + 10 * hit;
    }
    if (center.current) {
      center.current.intensity = 0.8 + 4 * energy + 1.6 * flash;
      center.current.color.setHSL((0.22 * time + 0.15 * hit) % 1, 1, 0.55 + 0.2 * hit);
    }
    const hue = (0.28 * time + 0.2 * energy + 0.1 * hit) % 1;
    firstHue.setHSL(hue, 1, 0.5).lerp(secondHue.setHSL((hue + 0.28) % 1, 1, 0.55), 0.3 + 0.5 * hit);
    floor.emissive.copy(firstHue);
    floor.emissiveIntensity = 0.2 + 2.4 * energy + 0.85 * flash;
    floor.color.copy(darkFloor).lerp(firstHue, Math.min(1, 0.15 + 0.35 * energy + 0.35 * hit));
    // A hit can stay strong for several frames; the wait makes one change of them. It is shorter
    // than a beat of 0.48 seconds, so each beat can still have its own.
    if (hit > strongHit && time > changedAt.current + tileChangeSeconds) {
      changedAt.current = time;
      // Whole tiles are skipped, 3 across and 2 up, so the joints stay in place and only the
      // brightness seems to move. After 8 changes the first arrangement returns.
      tiles.offset.x = (tiles.offset.x + 3 / tilesAcross) % 1;
      tiles.offset.y = (tiles.offset.y + 2 / tilesAcross) % 1;
    }
  }, frameOrder.scene);

  return (
    <>
      <ambientLight color="#2a1040" intensity={steady * (boostFillLight ? 0.28 : 0.12)} />
      <hemisphereLight args={['#ff9de2', '#12081f', steady * (boostFillLight ? 0.35 : 0.2)]} />
      <directionalLight
        position={[2, 7, 5]}
        intensity={steady * (boostFillLight ? 0.45 : 0.28)}
        castShadow={shadows}
        shadow-bias={-0.00025}
        shadow-mapSize={[shadowMapSize, shadowMapSize]}
      />
      <pointLight ref={center} position={[0, 3.2, 1.5]} args={['#ff2bd6', 1.5, 16, 2]} />
      {colors.map((color, index) => (
        <pointLight
          key={color}
          ref={(light) => {
            // React passes null when a light goes, which the frame callback skips.
            lights.current[index] = light;
          }}
          position={[2 * Math.cos(index), 2, 2 * Math.sin(index)]}
          args={[color, 1.2, 12, 2]}
        />
      ))}
      <mesh rotation-x={-Math.PI / 2} position-y={0.02} receiveShadow={shadows} material={floor}>
        <circleGeometry args={[floorRadius, groundSegments]} />
      </mesh>
      {hasPodium && (
        <mesh position={[0, podium.height / 2, podium.z]} receiveShadow={shadows} material={floor}>
          <primitive object={step} attach="geometry" />
        </mesh>
      )}
    </>
  );
}
