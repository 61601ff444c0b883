/*
 * Poses the player and the skins at sampled moments of the clips and checks what a viewer would
 * notice: soles, hands, head, eyelids and the cut at the arms. `lengthOf` gives a clip's duration,
 * `moments` spreads samples over it, and `posable` measures each pose. The skins are posed with
 * the player's clips.
 */
import { join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { readGlb } from './glbFile.ts';
import { posable } from './posedModel.ts';

const models = join(import.meta.dirname, '../../src/features/game/table-arena/download/3d-models');
const file = readGlb(join(models, 'player.glb'));
const player = posable(file);
const tableTop = 0.79;

/**
 * Includes both ends, so there is one sample more than `count`: `moments(2, 4)` gives 0, 0.5, 1,
 * 1.5 and 2.
 */
const moments = (seconds: number, count = 12) =>
  Array.from({ length: count + 1 }, (_, i) => (i / count) * seconds);
/**
 * Takes the latest key of the first sampler, which stands for the whole clip as long as all its
 * channels end together.
 */
const lengthOf = (name: string) => {
  const clip = file.document.animations!.find((animation) => animation.name === name)!;
  return Math.max(...file.rows(clip.samplers[0]!.input).flat());
};

describe('on the ground', () => {
  it.each(['ShopPreview', 'reset', 'ArenaStand', 'IdleBomb', 'HoldBomb', 'ReceiveBomb', 'ThrowBomb'])(
    '%s keeps the soles on it',
    (clip) => {
      for (const time of moments(lengthOf(clip), 8)) {
        const lowest = player.lowest(clip, time);
        expect(lowest, `${time}`).toBeGreaterThan(-0.012);
        expect(lowest, `${time}`).toBeLessThan(0.015);
      }
    },
  );

  it.each(['ArenaWalk', 'ArenaFall', 'DieBomb'])('%s sinks nowhere', (clip) => {
    for (const time of moments(lengthOf(clip))) {
      expect(player.lowest(clip, time), `${time}`).toBeGreaterThan(-0.02);
    }
  });
});

it.each(tableArenaSkinIds)('%s sinks nowhere, whatever the hat', (id) => {
  // The second argument supplies the clips, since a skin's own file has none.
  const skin = posable(readGlb(join(models, `skins/${id}_rigged.glb`)), file);
  for (const clip of ['ArenaStand', 'ArenaWalk', 'HoldBomb', 'DieBomb']) {
    for (const time of moments(lengthOf(clip), 5)) {
      expect(skin.lowest(clip, time), `${clip} ${time}`).toBeGreaterThan(-0.025);
    }
  }
});

it.each(['Shoot', 'ShootLeft', 'ShootRight'])('in %s the free hand lies on the table', (clip) => {
  for (const time of moments(lengthOf(clip), 6)) {
    const lowest = player.lowest(clip, time, [' L Hand', ' L Finger']);
    expect(lowest, `${time}`).toBeGreaterThan(tableTop - 0.004);
    expect(lowest, `${time}`).toBeLessThan(tableTop + 0.03);
  }
});

it.each(['Idle', 'IdleGun', 'ArenaStand', 'IdleBomb', 'ShopPreview', 'HoldBomb'])(
  '%s is alive: the head travels, nothing jumps, and the eyes blink',
  (clip) => {
    const seconds = lengthOf(clip);
    // About 30 samples a second: a clip of 3 s gives 91 head positions.
    const heads = moments(seconds, Math.round(seconds * 30)).map((time) => player.bone('head', clip, time));
    const spread = (axis: 'x' | 'y' | 'z') =>
      Math.max(...heads.map((at) => at[axis])) - Math.min(...heads.map((at) => at[axis]));
    expect(Math.hypot(spread('x'), spread('y'), spread('z'))).toBeGreaterThan(0.07);
    // `slice(1)` shifts the list, so `heads[i]` is the sample just before `at`.
    for (const [i, at] of heads.slice(1).entries()) expect(at.distanceTo(heads[i]!)).toBeLessThan(0.03);
    const lids = openness(clip);
    expect(Math.min(...lids)).toBeLessThan(0.2);
    expect(Math.max(...lids)).toBeGreaterThan(0.9);
  },
);

/** Openness of the left eye in every frame: 1 is open, 0 closed. */
function openness(name: string): number[] {
  const clip = file.document.animations!.find((animation) => animation.name === name)!;
  const node = file.document.nodes.findIndex((bone) => bone.name === ' L Lid');
  const { sampler } = clip.channels.find(({ target }) => target.node === node)!;
  const turns = file.rows(clip.samplers[sampler]!.output);
  // For a turn about x, |x| and |w| are the sine and cosine of half the angle. A lid turned by 92
  // degrees counts as closed: 0 degrees gives 1, 46 gives 0.5. The absolute values make a
  // quaternion and its negative count the same.
  return turns.map(([x, , , w]) => 1 - (2 * Math.atan2(Math.abs(x!), Math.abs(w!)) * 180) / Math.PI / 92);
}

it.each(['Die', 'DieBomb', 'ShootSelf'])('%s ends with closed eyes', (clip) => {
  expect(openness(clip).at(-1)).toBeLessThan(0.05);
});

it('the receiving hand waits where the bomb arrives after half a second', () => {
  const hand = (clip: string, time: number) => player.bone('hand_right', clip, time);
  expect(hand('ReceiveBomb', 0.5).distanceTo(hand('HoldBomb', 0))).toBeLessThan(0.06);
  expect(hand('ReceiveBomb', 0.3).z).toBeGreaterThan(hand('HoldBomb', 0).z);
});

/**
 * Matches ' L Hand', 'Bip01 R Forearm' and 'hand_right', but no clavicle, so the arm begins at the
 * upper arm.
 */
const armBones = /^(bip01)?[ _]*([lr] (upperarm|forearm|hand|finger)|hand_right)$/i;

it.each(['player', ...tableArenaSkinIds.map((id) => `skins/${id}_rigged`)])(
  'the arms of %s come off whole for the own view',
  (name) => {
    const { document, rows } = readGlb(join(models, `${name}.glb`));
    const { attributes } = document.meshes[0]!.primitives[0]!;
    const joints = rows(attributes.JOINTS_0!);
    // A vertex belongs to the arm when arm bones hold at least half of its weight together; 0.3
    // and 0.25 in two slots are enough.
    const isArm = rows(attributes.WEIGHTS_0!).map((weights, i) => {
      const own = weights.filter((_, slot) =>
        armBones.test(document.nodes[document.skins[0]!.joints[joints[i]![slot]!]!]!.name),
      );
      return own.reduce((a, b) => a + b, 0) >= 0.5;
    });
    const torn = document.meshes[0]!.primitives.flatMap(({ indices }) => {
      const corners = rows(indices).flat();
      // `i - (i % 3)` is the first corner of the same triangle: corner 5 is compared with corner
      // 3. A difference means that the triangle spans the cut.
      return corners.filter((corner, i) => isArm[corner] !== isArm[corners[i - (i % 3)]!]);
    });
    // Without any arm vertices the list of torn corners would be empty too and prove nothing.
    expect(isArm.filter(Boolean).length).toBeGreaterThan(500);
    expect(torn).toEqual([]);
  },
);
