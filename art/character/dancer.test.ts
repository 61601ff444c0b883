/*
 * Measures the exported dance clip beat by beat: `posable` poses the model at a moment, and the
 * test reads the lowest skin point and the toes. The first and last poses must also agree, so that
 * the loop closes.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { readGlb } from './glbFile.ts';
import { posable } from './posedModel.ts';

const models = join(import.meta.dirname, '../../src/features/game/disco-party/download/3d-models');
const file = readGlb(join(models, 'hip-hop-dancing.glb'));
const dancer = posable(file);
const [clip] = file.document.animations ?? [];
const name = clip?.name ?? '';
/**
 * At 124 beats a minute a beat lasts about 0.484 s, so 32 beats make a clip of about 15.48 s.
 */
const beat = 60 / 124;
const beats = 32;

it('the dance is on the floor, in place, and closes after eight bars of the music', () => {
  const end = Math.max(...file.rows(clip!.samplers[0]!.input).flat());
  expect(end).toBeCloseTo(beats * beat, 3);
  // The disco puts the standing figure 0.12 below the ground, on which a floor of 0.02 lies.
  const floor = 0.14;
  for (let time = 0; time < end; time += beat) {
    // Rounding absorbs the error that repeated addition of `beat` builds up in `time`.
    const isJump = Math.round(time / beat) === 29;
    const height = dancer.lowest(name, time) - floor;
    expect(height, `beat ${time / beat}`).toBeGreaterThan(-0.015);
    expect(height, `beat ${time / beat}`).toBeLessThan(isJump ? 0.3 : 0.015);
    for (const foot of [' L Toe0', ' R Toe0']) {
      expect(Math.abs(dancer.bone(foot, name, time).x)).toBeLessThan(0.4);
    }
  }
  for (const bone of ['head', ' L Hand', 'hand_right', ' L Foot', ' R Foot']) {
    expect(dancer.bone(bone, name, end).distanceTo(dancer.bone(bone, name, 0))).toBeLessThan(0.001);
  }
});
