/*
 * Checks the exported models of the player and all shop skins against what the games and the
 * shared clips need: bone hierarchy, size, skin weights, embedded pictures and material keys. The
 * files are read once while the module loads, and the player serves as the reference for limb
 * lengths and as the source of the clips. Bones are compared by normalised name, because the skins
 * name them in different ways.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { readGlb } from './glbFile.ts';

const models = join(import.meta.dirname, '../../src/features/game/table-arena/download/3d-models');
const player = readGlb(join(models, 'player.glb'));
const skins = tableArenaSkinIds.map((id) => [id, readGlb(join(models, `skins/${id}_rigged.glb`))] as const);
const people = [['player', player] as const, ...skins];

/** Normalises a bone's name as the model loader and the retargeting do. */
function boneName(name: string): string {
  // 'Bip01 R Hand' and 'Bip01_R_Hand' both become 'r hand', and the trim turns ' L Hand' into 'l
  // hand'.
  const plain = name
    .toLowerCase()
    .replace(/bip01[ _]*/g, '')
    .replace(/[_-]+/g, ' ')
    .trim();
  // These two names differ by more than spelling, so they are mapped by hand; all others pass
  // through.
  return { chest: 'spine1', 'hand right': 'r hand' }[plain] ?? plain;
}

/**
 * Makes an arm and a leg chain for each side. The first bone gets no side, because left and right
 * share it: 'spine1', 'l clavicle', 'l upperarm' and so on.
 */
const limbs = ['l', 'r'].flatMap((side) =>
  [
    ['spine1', 'clavicle', 'upperarm', 'forearm', 'hand', 'finger'],
    ['pelvis', 'thigh', 'calf', 'foot', 'toe0'],
  ].map(([root, ...bones]) => [root!, ...bones.map((bone) => `${side} ${bone}`)]),
);
/**
 * Each face bone is a chain of its own, as all of them hang directly from the head.
 */
const face = ['l lid', 'r lid', 'l brow', 'r brow', 'mouth'].map((bone) => ['head', bone]);
const chains = [['root', 'pelvis', 'spine', 'spine1', 'neck', 'head'], ...face, ...limbs];

it('the revolver has its place in the right hand', () => {
  const { nodes } = player.document;
  const hand = nodes.find(({ name }) => name === 'hand_right')!;
  expect(hand.children!.map((child) => nodes[child]!.name)).toContain('TableArenaGunPreview');
});

it('every skin of the shop has its model, and no other stands beside them', () => {
  const files = readdirSync(join(models, 'skins')).sort();
  // Equal sorted lists catch both a missing model and a leftover one.
  expect(files).toEqual(tableArenaSkinIds.map((id) => `${id}_rigged.glb`).sort());
});

describe.each(people)('%s', (id, { document, rows, bytesOf, size }) => {
  it('has the bones that the games look up, each below its own parent', () => {
    const { nodes } = document;
    // Spaces become underscores and the characters [ ] . : / disappear, as in the node names of
    // three.js. Two names that differ in the file could become one here, and a lookup would then
    // find the wrong bone.
    const loaded = nodes.map(({ name }) => name.replace(/\s/g, '_').replace(/[[\].:/]/g, ''));
    expect(new Set(loaded).size).toBe(nodes.length);
    for (const chain of chains) {
      // `slice(1)` shifts the index, so `chain[i]` is the parent of `bone`.
      for (const [i, bone] of chain.slice(1).entries()) {
        const parent = nodes.find(({ name }) => boneName(name) === chain[i]);
        expect(
          parent?.children?.map((child) => boneName(nodes[child]!.name)),
          bone,
        ).toContain(bone);
      }
    }
  });

  it('is one skinned figure, 1.75 high, with its pictures inside', () => {
    const { attributes } = document.meshes[0]!.primitives[0]!;
    expect(document.meshes).toHaveLength(1);
    // A second joint set would allow more than four influences for a vertex, but `posable` reads
    // the first set only.
    expect(attributes).not.toHaveProperty('JOINTS_1');
    const heights = rows(attributes.POSITION!).map(([, y]) => y!);
    // `reduce` takes any number of vertices, while spreading them all into `Math.min` could exceed
    // the argument limit.
    expect(heights.reduce((a, b) => Math.min(a, b))).toBeCloseTo(0, 2);
    expect(heights.reduce((a, b) => Math.max(a, b))).toBeCloseTo(1.75, 2);
    const sums = rows(attributes.WEIGHTS_0!).map((weights) => weights.reduce((a, b) => a + b));
    // `posable` adds up weighted heights without dividing by the sum, so another sum would scale
    // the figure.
    expect(sums.every((sum) => Math.abs(sum - 1) < 0.001)).toBe(true);
    for (const image of document.images) {
      expect(image.uri).toBeUndefined();
      // The first three bytes identify the format, so the declared type must fit the data. A type
      // other than PNG or JPEG finds no entry and fails.
      const start = bytesOf(image.bufferView).toString('hex', 0, 3);
      expect(start).toBe({ 'image/png': '89504e', 'image/jpeg': 'ffd8ff' }[image.mimeType]);
    }
  });

  it('has about the limbs of the player, whose movements it borrows', () => {
    // A node's translation is its offset from its parent, so its length is the length of the bone
    // between them.
    const lengths = new Map(
      player.document.nodes.map(({ name, translation = [] }) => [boneName(name), Math.hypot(...translation)]),
    );
    for (const { name, translation = [] } of document.nodes) {
      const expected = lengths.get(boneName(name))!;
      // An expected length of 0.4 allows 0.34 to 0.46, and a length of 0 must be met exactly. A
      // bone unknown to the player gives NaN and fails.
      expect(Math.abs(Math.hypot(...translation) - expected), name).toBeLessThanOrEqual(expected * 0.15);
    }
  });

  it('stays small', () => {
    expect(size).toBeLessThan((id === 'player' ? 800 : 360) * 1024);
    expect(Boolean(document.animations)).toBe(id === 'player');
  });
});

/** Length in seconds; the last frame of a loop equals its first. */
const clips: [name: string, length: number, loop: boolean][] = [
  ['Idle', 3, true],
  ['IdleGun', 3, true],
  ['Shoot', 1.4, false],
  ['ShootLeft', 1.4, false],
  ['ShootRight', 1.4, false],
  ['ShootSelf', 2.2, false],
  ['Die', 1.2, false],
  ['ShopPreview', 4, true],
  ['reset', 1, true],
  ['ArenaStand', 3, true],
  ['ArenaWalk', 2 / 3, true],
  ['ArenaFall', 1, false],
  ['IdleBomb', 2.4, true],
  ['HoldBomb', 1.8, true],
  ['ReceiveBomb', 0.55, false],
  ['ThrowBomb', 0.55, false],
  ['DieBomb', 1.2, false],
  ['PickUpGun', 1.5, false],
  ['PutDownGun', 1.5, false],
  ['PeekShell', 2, true],
];

it.each(clips)('the clip %s lasts %f s; loop: %s', (name, length, loop) => {
  const clip = player.document.animations!.find((animation) => animation.name === name)!;
  for (const { sampler, target } of clip.channels) {
    const times = player.rows(clip.samplers[sampler]!.input).flat();
    const values = player.rows(clip.samplers[sampler]!.output);
    const bone = player.document.nodes[target.node]!.name;
    expect(times.at(-1)).toBeCloseTo(length, 3);
    // One value for each key rules out cubic splines, which store three; `posable` interpolates
    // between neighbouring rows.
    expect(values).toHaveLength(times.length);
    // `posable` treats every channel that is not a rotation as a translation.
    if (target.path !== 'rotation') expect(bone).toBe(' Pelvis');
    if (!loop) continue;
    // A quaternion and its negative are the same rotation.
    const same = values[0]!.map((value, i) => value - values.at(-1)![i]!);
    const opposite = values[0]!.map((value, i) => value + values.at(-1)![i]!);
    // For (0, 0, 0, 1) and (0, 0, 0, -1) the difference has length 2 but the sum 0, so the smaller
    // one shows that they agree.
    expect(Math.min(Math.hypot(...same), Math.hypot(...opposite)), bone).toBeLessThan(0.01);
  }
});

const surfacesOf = (id: string) => {
  const { document } = skins.find(([skin]) => skin === id)![1];
  const { primitives } = document.meshes[0]!;
  return primitives.map((primitive) => ({ ...primitive, ...document.materials[primitive.material]! }));
};

it.each(['ice_mummy', 'lava_mummy'])('%s has a body and a bandage of the same triangles', (id) => {
  const [body, bandage] = surfacesOf(id);
  expect(body?.extras).toEqual({ nuvaroGalaxyProjection: 'body' });
  expect(bandage?.extras).toEqual({ nuvaroGalaxyProjection: 'bandage' });
  // Compares accessor numbers, not contents: both primitives must share the same stored data.
  expect(bandage?.indices).toBe(body?.indices);
  expect(bandage?.attributes.TEXCOORD_0).toBe(body?.attributes.TEXCOORD_0);
});

it('moving pictures carry the keys of the material patches', () => {
  const [water] = surfacesOf('aqua_wave');
  expect(water?.extras).toEqual({ nuvaroAquaWave: true });
  expect(water?.emissiveTexture).toBeDefined();
  expect(surfacesOf('aqua_wave_uv')[0]?.extras).toEqual({ nuvaroTextureAnimations: { map: 'wave' } });
  expect(surfacesOf('hmycm')[1]?.extras).toEqual({
    nuvaroCameraFacingTextures: 'map',
    nuvaroCameraFacingTextureMotion: { map: { amplitude: 0.05, period: 6 } },
  });
});

it('the skins keep both ways of naming bones, and one of them faces another way', () => {
  const nodeNames = skins.map(([, { document }]) => document.nodes.map(({ name }) => name));
  expect(nodeNames.filter((names) => names.includes('Bip01 Spine1')).length).toBeGreaterThanOrEqual(2);
  expect(nodeNames.filter((names) => names.includes('hand_right')).length).toBeGreaterThanOrEqual(2);
  // glTF leaves out a rotation that a node does not need, so its presence marks the turned skin.
  const turned = skins.filter(([, { document }]) =>
    document.nodes.some(({ name, rotation }) => name === 'Armature' && rotation),
  );
  expect(turned).toHaveLength(1);
});
