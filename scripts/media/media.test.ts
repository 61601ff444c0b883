/*
 * Checks the media files on disk against the rules of `listedMedia.ts` and against the tables of
 * items and fixed names. The first tests go over all sources at once and collect offenders, so a
 * failure shows the file or group names. The later ones make one test for each row, item or frame,
 * and expand the braces of a row inside the test. Sounds are split by kind: effects are decoded to
 * samples and share one check of length, loudness and prompt start, while music is judged by what
 * its MP3 data tells.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync, statSync } from 'node:fs';
import { extname } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import sharp, { type Sharp } from 'sharp';
import { describe, expect, it } from 'vitest';
import { isCharacterItem } from '#rules/characterSkins.ts';
import { defaultSlotPictures, itemPictures, largePictureOf } from '#rules/itemPictures.ts';
import { catalogueItems } from '#rules/items.ts';
import { decode } from '../../art/sound/measure.ts';
import { readWav } from '../../art/sound/synth/wav.ts';
import { peak, toDb, type Wave } from '../../art/sound/synth/wave.ts';
import fixedNames from './fixed-names.json';
import {
  effectPeak,
  expand,
  gameBudget,
  groupBudgets,
  listedPictures,
  listedSounds,
  type Sound,
} from './listedMedia.ts';
import { mediaGroupOf } from './mediaGroups.ts';
import { mediaSources, projectRoot } from './mediaSources.ts';
import { readMp3 } from './mp3.ts';

/**
 * Collected once while the tests are being set up; the first three tests share this list.
 */
const sources = mediaSources();
/**
 * Joins without a separator, so `projectRoot` has to end with a slash.
 */
const read = (file: string) => readFileSync(projectRoot + file);

/** First bytes of each file format, as hexadecimal digits. */
const signatures: Record<string, RegExp> = {
  '.png': /^89504e470d0a1a0a/,
  '.jpg': /^ffd8ff/,
  '.webp': /^52494646.{8}57454250/,
  '.svg': /^3c73766720/,
  '.wav': /^52494646.{8}57415645666d7420/,
  '.mp3': /^(494433|fff[ab])/,
  '.glb': /^676c544602/,
  '.lottie': /^504b0304/,
};

it('every file is what its extension says', () => {
  const listed = listedPictures.flatMap(([files]) => expand(files));
  // The set drops files that are both a source and listed. Listed pictures are added because some,
  // such as those in `public/`, may not be among the sources.
  const lies = [...new Set([...sources, ...listed])].filter((file) => {
    // Sixteen bytes make 32 digits, just as many as the longest pattern, the one for `.wav`,
    // needs.
    const start = read(file).toString('hex', 0, 16);
    // An extension without a pattern gives undefined and so counts as a lie: a new format needs an
    // entry above first.
    return !signatures[extname(file)]?.test(start);
  });
  expect(lies).toEqual([]);
});

it('every file whose name is fixed exists', () => {
  expect(Object.keys(fixedNames).filter((file) => !sources.includes(file))).toEqual([]);
});

it('no group keeps the player waiting', () => {
  const sizes = new Map<string, number>();
  for (const file of sources) {
    const group = mediaGroupOf(file);
    sizes.set(group, (sizes.get(group) ?? 0) + statSync(projectRoot + file).size);
  }
  // Sizes are those on disk, in bytes. A group named in `groupBudgets` uses its own limit, the
  // others share `gameBudget`.
  const tooLarge = [...sizes].filter(([group, size]) => size > (groupBudgets[group] ?? gameBudget));
  expect(tooLarge).toEqual([]);
});

describe('pictures', () => {
  // Without a limit in the row, `kilobytes` is infinite and the size check passes for any file.
  it.each(listedPictures)('%s', async (files, size, ground, kilobytes = Number.POSITIVE_INFINITY) => {
    for (const file of expand(files)) {
      const bytes = read(file);
      const { width, height, hasAlpha } = await sharp(bytes).metadata();
      // With factor 1 the two width checks below leave only the exact width.
      const smallest = size.exact ? 1 : 2 / 3;
      expect(bytes.length, file).toBeLessThanOrEqual(kilobytes * 1024);
      expect(width, file).toBeLessThanOrEqual(size.width);
      expect(width, file).toBeGreaterThanOrEqual(size.width * smallest);
      // Same aspect ratio, apart from rounding.
      expect(Math.abs(height - (width * size.height) / size.width), file).toBeLessThanOrEqual(1);
      // An opaque picture without an alpha channel needs no look at its pixels. A `clear` one goes
      // on: the added channel is solid throughout, so the search for a 0 fails as it should.
      if (ground === 'any' || (ground === 'opaque' && !hasAlpha)) continue;
      const alpha = await sharp(bytes).ensureAlpha().extractChannel('alpha').raw().toBuffer();
      if (ground === 'opaque')
        expect(
          alpha.every((value) => value === 255),
          file,
        ).toBe(true);
      else {
        expect(alpha.includes(0), `${file} has a clear ground`).toBe(true);
        expect(
          alpha.some((value) => value > 200),
          `${file} shows something`,
        ).toBe(true);
      }
    }
  });
});

describe('the large picture takes the place of the small one without a jump', () => {
  const pictures: Partial<Record<string, string>> = itemPictures;

  it.each(catalogueItems.map((item) => [item.id, item] as const))('%s', async (_, item) => {
    // An item without a picture of its own is compared by the default picture for cards.
    const source = pictures[item.id] ?? defaultSlotPictures.cards;
    const [small, large] = [sharp(read(source)), sharp(read(largePictureOf(source)))];
    const { width, height } = await small.metadata();
    // For a small picture 320 wide, the large one needs at least 481 pixels.
    expect((await large.metadata()).width).toBeGreaterThan(1.5 * width);
    // Shows the whole figure, and never follows the bust.
    if (isCharacterItem(item)) return;
    // Brings both to the small size and lays them on black, so that hidden colours under
    // transparent pixels do not count and both buffers have the same length.
    const onBlack = (picture: Sharp) => picture.resize(width, height).flatten().raw().toBuffer();
    const [before, after] = [await onBlack(small), await onBlack(large)];
    const difference = before.reduce((sum, value, i) => sum + Math.abs(value - after[i]!), 0);
    // Mean difference a colour value, on a scale of 0 to 255.
    expect(difference / before.length).toBeLessThan(5);
  });
});

describe('avatar frames', () => {
  it.each([
    ['default', 1],
    ['ice', 1],
    ['lava', 1],
    ['premium', 90],
  ])('%s', (name, frames) => {
    const archive = read(`src/assets/avatars/frame-${name}.lottie`);
    expect(archive.length).toBeLessThan(200 * 1024);
    const files = unzipSync(archive);
    // The manifest names the animation, and its id leads to the file inside the archive.
    const { animations } = JSON.parse(strFromU8(files['manifest.json']!));
    expect(animations).toHaveLength(1);
    const text = strFromU8(files[`animations/${animations[0].id}.json`]!);
    const { w, h, ip, op, assets, layers } = JSON.parse(text);
    // `op - ip` is the length in frames. Empty `assets` mean that the frame brings no pictures or
    // nested compositions.
    expect([w, h, op - ip, assets]).toEqual([512, 512, frames, []]);
    for (const layer of layers) expect(layer.ty, 'a layer of shapes').toBe(4);
    // Key "x" holds an expression, which the Lottie player would have to evaluate as code.
    expect(text).not.toMatch(/"x":\s*"/);
  });
});

describe('sounds', () => {
  // Without ffmpeg `spawnSync` does not throw but returns a null status, so the MP3 effects are
  // skipped instead of failing.
  const canDecodeMp3 = spawnSync('ffmpeg', ['-version']).status === 0;
  const isWav = ({ files }: Sound) => files.endsWith('.wav');
  const effects = listedSounds.filter(({ music }) => !music);
  const music = listedSounds.filter((sound) => sound.music);

  function expectBetween(value: number, [lowest, highest]: [number, number], what: string) {
    expect(value, what).toBeGreaterThanOrEqual(lowest);
    expect(value, what).toBeLessThanOrEqual(highest);
  }

  function expectEffect(file: string, wave: Wave, { seconds, peak: peakRange = effectPeak }: Sound) {
    const loudest = peak(wave);
    expectBetween(wave.length / 44100, seconds, `${file}: seconds`);
    expectBetween(toDb(loudest), peakRange, `${file}: peak`);
    // The first sample above 3% of the peak counts as the start. At 44.1 samples a millisecond, it
    // may be at index 220 at the latest.
    const start = wave.findIndex((value) => Math.abs(value) > loudest * 0.03);
    expect(start / 44.1, `${file}: milliseconds of silence at the start`).toBeLessThan(5);
  }

  it.each(effects.filter(isWav))('$files', (sound) => {
    for (const file of expand(sound.files)) {
      const bytes = read(file);
      // Fixed places in the WAV header, valid because the signature test asks for the format block
      // right at the start. The rate is a 32-bit field, but 44100 fits into the lower 16 bits read
      // here.
      const [coding, channels, rate, bits] = [20, 22, 24, 34].map((at) => bytes.readUInt16LE(at));
      expect({ coding, channels, rate, bits }, file).toEqual({
        coding: 1,
        channels: 1,
        rate: 44100,
        bits: 16,
      });
      // The first channel is the whole sound, as the check above allows only mono.
      expectEffect(file, readWav(bytes)[0]!, sound);
    }
  });

  it.skipIf(!canDecodeMp3).each(effects.filter((sound) => !isWav(sound)))('$files', (sound) => {
    for (const file of expand(sound.files)) expectEffect(file, decode(projectRoot + file)[0]!, sound);
  });

  it.each(music)('$files', ({ files, seconds }) => {
    for (const file of expand(files)) {
      const bytes = read(file);
      const sound = readMp3(bytes);
      expect([44100, 48000], file).toContain(sound.sampleRate);
      expect(sound.channels, file).toBe(2);
      expectBetween(sound.seconds, seconds, `${file}: seconds`);
      // For a piece of 120 seconds this leaves about 140 kilobits a second.
      expect(bytes.length, file).toBeLessThan(2 * 1024 * 1024);
    }
  });
});
