/*
 * Checks the bone name rules and the weight colours against fixed tables. Names from several
 * export conventions go through both the canonical and the retarget step, the root rule is tested
 * on canonical names as its contract asks, and the colour ramp is sampled at its stops and beyond
 * its ends.
 */
import { Color } from 'three';
import { expect, test } from 'vitest';
import { isRootLikeName, normalizeRigBoneName, retargetBoneName, weightColor } from './boneNames.ts';

test('bones of all naming conventions get the same names', () => {
  const names: [name: string, canonical: string, retarget?: string][] = [
    ['mixamorig:LeftUpLeg', 'l thigh'],
    ['mixamorig1_LeftUpLeg', 'l thigh'],
    ['mixamorigLeftUpLeg', 'l thigh'],
    ['Hips', 'pelvis'],
    ['Bip01_L_Thigh', 'l thigh'],
    ['Bip01 L Thigh', 'l thigh'],
    ['Bip01', ''],
    ['L_UpperArm.001', 'l upperarm'],
    ['Spine.12', 'spine'],
    [' L UpperArm', 'l upperarm'],
    ['Chest', 'chest', 'spine1'],
    ['hand_right', 'hand right', 'r hand'],
  ];
  // A row without a third entry expects the same result from both functions; 'Chest' stays 'chest'
  // as canonical name and becomes 'spine1' only for retargeting. The name is part of both compared
  // arrays so that a failure shows which row broke.
  for (const [name, canonical, retarget = canonical] of names) {
    expect([name, normalizeRigBoneName(name), retargetBoneName(name)]).toEqual([name, canonical, retarget]);
  }
});

test('root, pelvis and the display orientation move the whole model', () => {
  const isRootLike = (name: string) => isRootLikeName(normalizeRigBoneName(name));
  for (const name of ['Root', 'root_2', 'Pelvis', 'Ped_DisplayOrientation.001']) {
    expect([name, isRootLike(name)]).toEqual([name, true]);
  }
  // After "root" the pattern takes blanks and digits only: 'root_2' becomes 'root 2' and passes,
  // 'rootbone' does not.
  for (const name of ['rootbone', 'Spine', '']) expect([name, isRootLike(name)]).toEqual([name, false]);
});

test('weights outside the ramp have the colours of its ends', () => {
  const hexOf = (weight: number) => weightColor(weight, new Color()).getHex();
  // The ramp has five stops, so 0.25 lands exactly on stop 1 and 0.75 on stop 3, while -0.2 and
  // 1.7 are clamped to 0 and 1.
  expect([-0.2, 0, 0.25, 0.5, 0.75, 1, 1.7].map(hexOf)).toEqual([
    0x0a1e9c, 0x0a1e9c, 0x00b4ff, 0x10d020, 0xffe000, 0xff1a00, 0xff1a00,
  ]);
});
