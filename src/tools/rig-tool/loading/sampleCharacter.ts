/*
 * Builds a small human figure in code: nested bones from tables of world positions, and one mesh
 * merged from coloured tubes, balls and boxes. `buildSampleCharacter` collects the solids, merges
 * them and puts the mesh beside the armature in one group. The two halves share no data and merely
 * repeat the same joint coordinates, so a joint moved in the bone tables must be moved in the
 * solids too. The mesh has no skin attributes, so posing the bones leaves it still.
 */
import {
  Bone,
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshStandardMaterial,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

type Point = readonly [x: number, y: number, z: number];
type BoneRow = readonly [name: string, parent: string, place: Point];

/** World positions; the left side is at positive x. */
const trunk: readonly BoneRow[] = [
  ['Root', '', [0, 0, 0]],
  ['Pelvis', 'Root', [0, 0.98, 0]],
  ['Spine', 'Pelvis', [0, 1.08, 0]],
  ['Spine1', 'Spine', [0, 1.28, 0]],
  ['Neck', 'Spine1', [0, 1.48, 0]],
  ['Head', 'Neck', [0, 1.58, 0]],
  ['Jaw', 'Head', [0, 1.55, 0.06]],
  ['L Brow', 'Head', [0.035, 1.66, 0.09]],
  ['R Brow', 'Head', [-0.035, 1.66, 0.09]],
];

/**
 * `m` mirrors x, so one table serves both sides: the upper arm lies at 0.17 for `L` and at -0.17
 * for `R`. Parents must stand before their children, as `buildArmature` looks them up while it
 * goes through the rows.
 */
const limbsOf = (side: 'L' | 'R', m: 1 | -1): readonly BoneRow[] => [
  [`Bip01 ${side} Clavicle`, 'Spine1', [0.04 * m, 1.44, 0]],
  [`${side} UpperArm`, `Bip01 ${side} Clavicle`, [0.17 * m, 1.44, 0]],
  [`${side} ForeArm`, `${side} UpperArm`, [0.45 * m, 1.44, 0]],
  [`${side} Hand`, `${side} ForeArm`, [0.7 * m, 1.44, 0]],
  [`${side} Finger`, `${side} Hand`, [0.8 * m, 1.44, 0]],
  [`${side} Thigh`, 'Pelvis', [0.1 * m, 0.94, 0]],
  [`${side} Calf`, `${side} Thigh`, [0.1 * m, 0.52, 0.01]],
  [`${side} Foot`, `${side} Calf`, [0.1 * m, 0.09, 0]],
  [`${side} Toe0`, `${side} Foot`, [0.1 * m, 0.02, 0.13]],
];

function buildArmature(): Group {
  const armature = new Group();
  armature.name = 'Armature';
  const bones = new Map<string, { bone: Bone; place: Vector3 }>();
  for (const [name, parentName, place] of [...trunk, ...limbsOf('L', 1), ...limbsOf('R', -1)]) {
    const bone = new Bone();
    bone.name = name;
    const parent = bones.get(parentName);
    const worldPlace = new Vector3(...place);
    // A bone's position is relative to its parent, and no bone here is turned or scaled, so
    // subtracting world places is enough: Spine1 at y 1.28 under Spine at 1.08 gets 0.2. A row
    // whose parent is not in the map, here just Root, keeps its place and goes directly under the
    // armature.
    bone.position.copy(worldPlace).sub(parent?.place ?? new Vector3());
    (parent?.bone ?? armature).add(bone);
    bones.set(name, { bone, place: worldPlace });
  }
  return armature;
}

const colors = {
  skin: 0xd9a07a,
  shirt: 0x2e6b3a,
  trousers: 0x2b3d66,
  shoes: 0x222222,
  hair: 0x2a1d14,
  eyes: 0x111111,
};
type Paint = keyof typeof colors;

/**
 * Gives all vertices of a solid one colour, so that solids of different colours can be merged and
 * still share one material.
 */
function paint(geometry: BufferGeometry, name: Paint): BufferGeometry {
  const { r, g, b } = new Color(colors[name]);
  const count = geometry.getAttribute('position').count;
  const values = Array.from({ length: count }, () => [r, g, b]).flat();
  return geometry.setAttribute('color', new Float32BufferAttribute(values, 3));
}

const up = new Vector3(0, 1, 0);

/** A tube without caps; `across` and `depth` make its section oval. */
function tube(from: Point, to: Point, radii: [number, number], color: Paint, across = 1, depth = 1) {
  const start = new Vector3(...from);
  const end = new Vector3(...to);
  const length = start.distanceTo(end);
  const turn = new Quaternion().setFromUnitVectors(up, end.clone().sub(start).normalize());
  // `lerp` overwrites `start`, so the length and the turn have to be taken before this line.
  const middle = start.lerp(end, 0.5);
  // The cylinder stands along y and takes its top radius first, so `radii` runs from `from` to
  // `to`. Scaling has to come before the turn, or the oval would follow the world axes instead of
  // the tube.
  const geometry = new CylinderGeometry(radii[1], radii[0], length, 14, 10, true)
    .scale(across, 1, depth)
    .applyQuaternion(turn)
    .translate(middle.x, middle.y, middle.z);
  return paint(geometry, color);
}

const ball = (center: Point, radius: number, color: Paint, stretch: Point = [1, 1, 1]) =>
  paint(new SphereGeometry(radius, 16, 12).scale(...stretch).translate(...center), color);

const box = (center: Point, size: Point, color: Paint) =>
  paint(new BoxGeometry(...size, 2, 1, 3).translate(...center), color);

/**
 * Mirrors the centres through `m` and leaves the shapes alone; a scale of -1 would turn the
 * triangles inside out.
 */
const limbSolids = (m: 1 | -1) => [
  ball([0.17 * m, 1.44, 0], 0.065, 'shirt'),
  tube([0.17 * m, 1.44, 0], [0.45 * m, 1.44, 0], [0.06, 0.05], 'shirt'),
  ball([0.45 * m, 1.44, 0], 0.048, 'skin'),
  tube([0.45 * m, 1.44, 0], [0.69 * m, 1.44, 0], [0.046, 0.038], 'skin'),
  box([0.76 * m, 1.44, 0], [0.13, 0.03, 0.08], 'skin'),
  tube([0.1 * m, 0.95, 0], [0.1 * m, 0.52, 0.01], [0.09, 0.065], 'trousers'),
  ball([0.1 * m, 0.52, 0.01], 0.064, 'trousers'),
  tube([0.1 * m, 0.52, 0.01], [0.1 * m, 0.1, 0], [0.062, 0.045], 'trousers'),
  box([0.1 * m, 0.045, 0.05], [0.09, 0.08, 0.24], 'shoes'),
];

/** A character of simple solids with a full skeleton, whose body is not bound to it. */
export function buildSampleCharacter() {
  const solids = [
    tube([0, 0.92, 0], [0, 1.47, 0], [0.15, 0.17], 'shirt', 1.25, 0.75),
    ball([0, 0.92, 0], 0.15, 'trousers', [1.25, 0.6, 0.75]),
    tube([0, 1.46, 0], [0, 1.6, 0], [0.05, 0.05], 'skin'),
    ball([0, 1.68, 0.01], 0.105, 'skin', [0.9, 1.1, 1]),
    ball([0, 1.74, -0.01], 0.1, 'hair', [0.95, 0.7, 1.05]),
    ball([0.035, 1.69, 0.095], 0.014, 'eyes'),
    ball([-0.035, 1.69, 0.095], 0.014, 'eyes'),
    box([0, 1.655, 0.11], [0.025, 0.04, 0.03], 'skin'),
    ...limbSolids(1),
    ...limbSolids(-1),
  ];
  // Merging needs the same attributes on all solids: three.js gives each one position, normal, uv
  // and an index, and `paint` adds the colour.
  const body = new Mesh(
    mergeGeometries(solids),
    new MeshStandardMaterial({ vertexColors: true, roughness: 0.8 }),
  );
  body.name = 'SampleBody';
  const scene = new Group();
  scene.name = 'SampleCharacter';
  scene.add(buildArmature(), body);
  return { scene, animations: [] };
}
