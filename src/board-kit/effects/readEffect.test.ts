/*
 * Tests the path of an effect file from its text to the pose on screen: parsing and upgrading old
 * versions, refusing invalid files, evaluating poses and sprite cells, and editing keys. A small
 * valid document serves as the starting point, and each case changes only what it is about. The
 * layer read from it is then used for the pose and editing tests.
 */
import { describe, expect, it } from 'vitest';
import { removeEffectKey, removeKeyProperty, setEffectKey, splitPoseEdit } from './editKeys.ts';
import { type EffectLayer, effectPlaybackRules, effectPoseDefaults } from './effectDocument.ts';
import { evaluateLayerPose, findLayerCell, isLayerVisible } from './layerPose.ts';
import { parseEffectDocument } from './readEffect.ts';

/**
 * Mixed-case colour digits are accepted and kept as written.
 */
const layer = {
  name: 'Glow',
  image: 'glow',
  columns: 4,
  rows: 2,
  color: '#FFb83e',
  blend: 'add',
  facingAxes: ['y'],
  autoKey: ['size'],
  base: effectPoseDefaults,
  frames: [{ ms: 0 }, { ms: 500, size: 2 }, { ms: 1000 }],
};
/**
 * `playback` is to be replaced on reading, whereas the unknown `note` has to survive.
 */
const document = {
  format: 'nuvaro.effect.v3',
  space: '3d',
  id: 'glow',
  name: 'Glow',
  game: 'general',
  trigger: 'Now.',
  playback: 'Somehow.',
  durationMs: 1000,
  images: { glow: 'data:image/png;base64,AAAA' },
  layers: [layer],
  note: 'kept',
};
/**
 * Has just the six properties that version 1 requires of every key.
 */
const oldFrame = { ms: 0, x: 0, y: 0, z: 0, size: 1, rotation: 0, opacity: 1 };
/**
 * Takes out what the upgrade from version 1 has to fill in by itself.
 */
const { facingAxes: _, autoKey: __, base: ___, ...oldLayer } = layer;

/**
 * `changes` is spread last, so `layers` given there replace the default layer together with
 * `layerChanges`.
 */
const read = (changes: object, layerChanges: object = {}) =>
  parseEffectDocument(JSON.stringify({ ...document, layers: [{ ...layer, ...layerChanges }], ...changes }));

describe('reading', () => {
  it('keeps what it does not know and writes the rules of playing', () => {
    expect(read({})).toEqual({ ...document, playback: effectPlaybackRules });
  });

  // In the first version the game decides the space, so the contradicting value in the file is
  // overridden.
  it.each([
    ['football', '3d', '2d'],
    ['hot_potato', '2d', '3d'],
  ])('the first version: an effect of %s that says %s is %s', (game, space, read) => {
    const layers = [{ ...oldLayer, frames: [oldFrame] }];
    const old = { ...document, format: 'nuvaro.effect.v1', game, space, layers };
    const effect = parseEffectDocument(JSON.stringify(old));
    expect(effect).toMatchObject({ format: 'nuvaro.effect.v3', space: read });
    expect(effect.layers[0]).toMatchObject({ facingAxes: ['x', 'y', 'z'], base: effectPoseDefaults });
  });

  // A billboard loses its tilt in the base (40 becomes 0) and in the keys (`rotationX`
  // disappears); a fixed layer keeps both. The expected `rotationY` also tells the two cases apart
  // in the last check.
  it.each([
    ['billboard', ['x', 'y', 'z'], 0],
    ['fixed', [], 40],
  ])('the second version: a %s layer', (facing, facingAxes, rotationY) => {
    const base = { ...effectPoseDefaults, rotationY: 40 };
    const frames = [{ ms: 0, rotationX: 10, size: 2 }];
    const effect = read({ format: 'nuvaro.effect.v2' }, { facing, base, frames });
    expect(effect.layers[0]).toMatchObject({ facingAxes, base: { rotationY } });
    expect(effect.layers[0]).not.toHaveProperty('facing');
    expect(effect.layers[0]?.frames[0]).toEqual(rotationY ? frames[0] : { ms: 0, size: 2 });
  });

  // 'toString' exists on every plain object, so it shows that formats and pictures are looked up
  // among own properties only. The limits are tested one step beyond: 60,001 ms, 129 layers, 257
  // columns. `JSON.stringify` leaves out undefined values, so the last case really lacks its
  // rotation.
  it.each<[string, object, object]>([
    ['no known format', { format: 'toString' }, {}],
    ['no time', { durationMs: 0 }, {}],
    ['too much time', { durationMs: 60_001 }, {}],
    ['no layers', { layers: [] }, {}],
    ['too many layers', { layers: Array.from({ length: 129 }, () => layer) }, {}],
    ['a picture of another kind', { images: { glow: 'data:image/gif;base64,AAAA' } }, {}],
    ['a picture elsewhere', { images: { glow: 'https://example.com/a.png' } }, {}],
    ['a picture that is not there', {}, { image: 'toString' }],
    ['too many cells', {}, { columns: 257 }],
    ['two keys at one time', {}, { frames: [{ ms: 5 }, { ms: 5 }] }],
    ['a key after the end', {}, { frames: [{ ms: 1001 }] }],
    ['a key that is too opaque', {}, { frames: [{ ms: 0, opacity: 1.2 }] }],
    ['a negative size', {}, { base: { ...effectPoseDefaults, size: -1 } }],
    ['an axis twice', {}, { facingAxes: ['x', 'x'] }],
    [
      'an old key without rotation',
      { format: 'nuvaro.effect.v1' },
      { frames: [{ ...oldFrame, rotation: undefined }] },
    ],
  ])('refuses %s', (_, changes, layerChanges) => {
    expect(() => read(changes, layerChanges)).toThrow('ساختار فایل افکت معتبر نیست.');
  });

  it('takes the longest effect there may be', () => {
    expect(read({ durationMs: 60_000 }).durationMs).toBe(60_000);
  });
});

const glow: EffectLayer = read({}).layers[0]!;

// The size runs from the base value 1 at 0 ms to its key 2 at 500 ms, so 250 ms gives 1.5; after
// that the last value holds.
it.each([
  [0, 1],
  [250, 1.5],
  [800, 2],
])('after %d ms the size is %f', (ms, size) => expect(evaluateLayerPose(glow, ms).size).toBe(size));

it('a key at the first frame stands for the base value, and alone it lasts', () => {
  // The base has x = 0, yet the key at 100 ms applies from the very first frame.
  const alone = { ...glow, frames: [{ ms: 100, x: 3 }, { ms: 900 }] };
  expect([100, 500, 900].map((ms) => evaluateLayerPose(alone, ms).x)).toEqual([3, 3, 3]);
  expect([99, 100, 900, 901].map((ms) => isLayerVisible(alone, ms))).toEqual([false, true, true, false]);
});

// Eight cells in 1000 ms last 125 ms each: 624 / 125 is just below 5, so cell 4 shows, the first
// of the second row. At 1000 ms the index would be 8 and is held at 7.
it.each([
  [0, 0, 0],
  [899, 3, 1],
  [1000, 3, 1],
  [624, 0, 1],
])('after %d ms the cell in column %d, row %d shows', (ms, column, row) => {
  expect(findLayerCell(glow, ms)).toEqual({ column, row });
});

it('keys can be set and taken away; the ends of a layer stay', () => {
  const frames = glow.frames;
  expect(setEffectKey(frames, 250, { x: 1 })[1]).toEqual({ ms: 250, x: 1 });
  expect(setEffectKey(frames, 500, { x: 1 })[1]).toEqual({ ms: 500, size: 2, x: 1 });
  // The last frame loses its values but not its time, since it marks the end of the layer.
  expect(removeEffectKey(setEffectKey(frames, 1000, { x: 1 }), 1000)).toEqual(frames);
  expect(removeEffectKey(frames, 500)).toEqual([{ ms: 0 }, { ms: 1000 }]);
  // Without its size the middle frame is empty and sets no bound, so it goes away.
  expect(removeKeyProperty(frames, 500, 'size')).toEqual([{ ms: 0 }, { ms: 1000 }]);
  // The editing functions return new lists and leave their input as it was.
  expect(frames).toEqual(layer.frames);
});

it('an edit becomes a key where the layer says so, else a preview', () => {
  // The size is clamped to 0 and keyed because of `autoKey`; y changes too little to count, and
  // NaN is skipped.
  const edited = { size: -3, x: 2, y: 1e-9, opacity: Number.NaN };
  expect(splitPoseEdit(glow, { ...effectPoseDefaults }, edited)).toEqual({
    keyed: { size: 0 },
    preview: { x: 2 },
  });
});
