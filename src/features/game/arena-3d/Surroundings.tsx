/*
 * Builds the world around the platform: a sky dome, two mountain chains, a lagoon, rocks, lanterns
 * and clouds. Repeated models are drawn as instances from lists of spots, while sky and mountains
 * are generated with a colour at each vertex. Their colours meet at the horizon colour, which the
 * fog shares. Only the water and the clouds move, changed directly in the frame loop without
 * rendering React again.
 */
import { useFrame } from '@react-three/fiber';
import { useLayoutEffect, useMemo, useRef } from 'react';
import {
  BackSide,
  type BufferGeometry,
  Color,
  DoubleSide,
  Float32BufferAttribute,
  type Group,
  type InstancedMesh,
  type Material,
  Mesh,
  Object3D,
  PlaneGeometry,
  SphereGeometry,
} from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { usePaintedTexture } from '#board-kit/realtime/arena/usePaintedTexture.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { arenaWorldHeight, arenaWorldWidth } from '#rules/sharedCharacter.ts';
import { paintWater } from './floorPictures.ts';

const models = 'src/features/game/arena-3d/download/3d-models';
const grove = gameMediaUrl(`${models}/rock-grove.glb`);
const orchard = gameMediaUrl(`${models}/rock-orchard.glb`);
const pavilion = gameMediaUrl(`${models}/rock-pavilion.glb`);
const cloud = gameMediaUrl(`${models}/cloud.glb`);
const lantern = gameMediaUrl(`${models}/lantern.glb`);

export const horizonColor = '#ffe3c2';
/**
 * Height of the lagoon and of the rocks in it. The mountains' feet, fixed at -16, must stay below
 * it.
 */
const groundLevel = -13.8;
const lagoonRadius = 100;

/** Position, size and turn of one copy. */
type Spot = readonly [x: number, y: number, z: number, size: number, turn: number];

const groves: Spot[] = [
  [-24, groundLevel, -15, 1, 0.4],
  [21, groundLevel, -21, 1.15, 2.1],
  [27, groundLevel, 8, 0.95, 3.9],
  [-9, groundLevel, 25, 1.1, 5.2],
  [7, groundLevel, -31, 1.3, 1.2],
];
const orchards: Spot[] = [
  [-25, groundLevel, 4, 1.3, 0.9],
  [-6, groundLevel, -23, 1.2, 2.5],
  [12, groundLevel, 23, 1.35, 4.4],
  [34, groundLevel, -8, 1.4, 5.6],
  [-31, groundLevel, 19, 1.5, 3.3],
];
const pavilions: Spot[] = [
  [-17, groundLevel, -30, 1.2, 0.2],
  [27, groundLevel, 25, 1.15, 0.5],
];
/**
 * The first five float just below the platform's top, the other four high and far out.
 */
const clouds: Spot[] = [
  [-22, -6, -6, 1.1, 0.3],
  [14, -7.5, -17, 1.2, 2.4],
  [22, -5, 0, 0.9, 1.7],
  [3, -7, 19, 1.3, 0],
  [-17, -8, 15, 1.2, 2.9],
  [-40, 13, -22, 2, 0.6],
  [18, 17, -46, 2.4, 3.1],
  [44, 12, 12, 2.1, 1.6],
  [-12, 15, 44, 2.2, 0.1],
];
/**
 * Four lanterns, one for each sign of x and z, 0.3 units outside the platform's corners.
 */
const corners: Spot[] = [-1, 1].flatMap((x) =>
  [-1, 1].map((z) => [x * (arenaWorldWidth / 2 + 0.3), 0, z * (arenaWorldHeight / 2 + 0.3), 1, 0] as const),
);

/**
 * Scratch object shared by all copies; position, turn and size are set anew for each spot, so
 * nothing carries over.
 */
const placer = new Object3D();

function Copies({ model, spots }: { model: string; spots: readonly Spot[] }) {
  const { scene } = useMediaGltf(model);
  // Takes the first mesh in the model. Its geometry and material are used without the transforms
  // of its node, so a model must be one mesh that is already in place.
  const part = useMemo(() => scene.getObjectByProperty('isMesh', true), [scene]);
  const copies = useRef<InstancedMesh>(null);
  // Writes the matrices before the first frame draws them. The lists are module constants, so this
  // runs once for each mount.
  useLayoutEffect(() => {
    for (const [place, [x, y, z, size, turn]] of spots.entries()) {
      placer.position.set(x, y, z);
      placer.rotation.y = turn;
      placer.scale.setScalar(size);
      placer.updateMatrix();
      copies.current?.setMatrixAt(place, placer.matrix);
    }
  }, [spots]);
  // Stands after the hooks, which must run in the same order at every render.
  if (!(part instanceof Mesh)) throw new Error(`No mesh in ${model}`);
  const { geometry, material }: { geometry: BufferGeometry; material: Material } = part;
  // The models are cached and belong to no single board.
  return <instancedMesh ref={copies} args={[geometry, material, spots.length]} dispose={null} />;
}

/** Colours of the sky from the horizon upwards, by the sine of the height. */
const skyColors = [
  [-1, '#8fd6d2'],
  [-0.12, '#d9ecd9'],
  [0, horizonColor],
  [0.1, '#ffdcc0'],
  [0.3, '#a9dcf0'],
  [0.62, '#58b4ee'],
  [1, '#2f86d8'],
] as const;

function skyGeometry() {
  const geometry = new SphereGeometry(110, 24, 40);
  const positions = geometry.getAttribute('position');
  const colors: number[] = [];
  for (let corner = 0; corner < positions.count; corner += 1) {
    // From -1 at the bottom to 1 at the top; the divisor must equal the sphere's radius.
    const height = positions.getY(corner) / 110;
    // Index of the first stop at or above this height, at least 1 so that a lower stop exists. A
    // height of 0.2 finds the stop at 0.3 and mixes it half and half with the one at 0.1.
    const above = Math.max(
      1,
      skyColors.findIndex(([at]) => at >= height),
    );
    const [low, lowColor] = skyColors[above - 1] ?? skyColors[0];
    const [high, highColor] = skyColors[above] ?? skyColors[0];
    colors.push(...new Color(lowColor).lerp(new Color(highColor), (height - low) / (high - low)).toArray());
  }
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  return geometry;
}

interface Range {
  distance: number;
  /** Mean height of the peaks, in units. */
  height: number;
  peaks: number;
  color: string;
}

/**
 * Both distances stay below the sky's radius of 110, or the dome would hide the mountains.
 */
const ranges: Range[] = [
  { distance: 104, height: 17, peaks: 9, color: '#b9c4ea' },
  { distance: 96, height: 8, peaks: 14, color: '#dcbfd6' },
];

/** A closed chain of mountains that dissolve into the mist at their feet. */
function rangeGeometry({ color, distance, height, peaks }: Range) {
  const steps = 320;
  // Supplies just the grid: three rows of 321 vertices, top row first. Every position is replaced
  // below.
  const geometry = new PlaneGeometry(1, 1, steps, 2);
  const positions = geometry.getAttribute('position');
  const colors: number[] = [];
  const [mist, rock] = [new Color(horizonColor), new Color(color)];
  for (let corner = 0; corner < positions.count; corner += 1) {
    const row = Math.floor(corner / (steps + 1));
    // The last column reaches the full circle and so falls on the first one.
    const angle = ((corner % (steps + 1)) / steps) * 2 * Math.PI;
    // Waves whose lengths divide the circle, so that the chain closes.
    const ridge = 1 - Math.abs(Math.sin((angle * peaks) / 2 + Math.sin(angle * 3)));
    // Valleys stay at 0.35 of the height and peaks vary between 0.7 and 1.3 of it: 11.9 to 22.1
    // for the far chain.
    const top = height * (0.35 + ridge * (0.65 + 0.3 * Math.sin(angle * 2 + peaks)));
    positions.setXYZ(
      corner,
      distance * Math.sin(angle),
      [top, top * 0.2, -16][row] ?? 0,
      distance * Math.cos(angle),
    );
    // Just the crest has the rock's colour; it fades to mist by a fifth of the way up from zero.
    colors.push(...(row === 0 ? rock : mist).toArray());
  }
  geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  return geometry;
}

const paintWaterToScale = () => {
  const texture = paintWater();
  // The picture shows 12 units of water, so a lagoon 200 units wide repeats it about 16.7 times.
  texture.repeat.setScalar((2 * lagoonRadius) / 12);
  return texture;
};

/** Rocks with gardens in a misty lagoon, far below the platform. */
export function Surroundings() {
  const sky = useMemo(skyGeometry, []);
  const chains = useMemo(() => ranges.map(rangeGeometry), []);
  const drifting = useRef<Group>(null);
  const water = usePaintedTexture(paintWaterToScale);
  // Scaled by elapsed seconds, so the speed doesn't depend on the frame rate. The water moves
  // 0.144 units a second, and the clouds circle the platform in about 17 minutes.
  useFrame((_, seconds) => {
    water.offset.x += seconds * 0.012;
    if (drifting.current) drifting.current.rotation.y += seconds * 0.006;
  }, frameOrder.environment);
  // Sky and mountains lie beyond 69 units, where the fog is complete, so they must ignore it to be
  // visible. The sky is seen from inside, hence its back side.
  return (
    <>
      <mesh geometry={sky}>
        <meshBasicMaterial vertexColors side={BackSide} fog={false} depthWrite={false} toneMapped={false} />
      </mesh>
      {chains.map((chain) => (
        <mesh key={chain.uuid} geometry={chain}>
          <meshBasicMaterial vertexColors side={DoubleSide} fog={false} toneMapped={false} />
        </mesh>
      ))}
      <mesh position-y={groundLevel} rotation-x={-Math.PI / 2}>
        <circleGeometry args={[lagoonRadius, 48]} />
        <meshStandardMaterial map={water} roughness={0.3} />
      </mesh>
      <Copies model={grove} spots={groves} />
      <Copies model={orchard} spots={orchards} />
      <Copies model={pavilion} spots={pavilions} />
      <Copies model={lantern} spots={corners} />
      <group ref={drifting}>
        <Copies model={cloud} spots={clouds} />
      </group>
    </>
  );
}
