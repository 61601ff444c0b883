import { Color } from 'three';

/** By name without blanks. */
const mixamoBoneMap: Record<string, string> = {
  hips: 'pelvis',
  leftupleg: 'l thigh',
  rightupleg: 'r thigh',
  leftleg: 'l calf',
  rightleg: 'r calf',
  leftfoot: 'l foot',
  rightfoot: 'r foot',
  lefttoebase: 'l toe0',
  righttoebase: 'r toe0',
  leftshoulder: 'l clavicle',
  rightshoulder: 'r clavicle',
  leftarm: 'l upperarm',
  rightarm: 'r upperarm',
  leftforearm: 'l forearm',
  rightforearm: 'r forearm',
  lefthand: 'l hand',
  righthand: 'r hand',
};

/** Canonical name of a bone, whichever tool named it: "mixamorig:LeftUpLeg" and "Bip01 L Thigh" are "l thigh". */
export function normalizeRigBoneName(name: string | undefined): string {
  const plain = (name ?? '')
    .toLowerCase()
    .replace(/\.\d+$/, '')
    .replace(/^mixamorig\d*[:_]?/, '')
    .replace(/bip01[\s_]*/g, '')
    .replace(/[_-]+/g, ' ')
    .trim();
  return mixamoBoneMap[plain.replace(/\s/g, '')] ?? plain;
}

const rigBoneAliases: Record<string, string> = {
  chest: 'spine1',
  'spine 1': 'spine1',
  'hand right': 'r hand',
  'l finger01': 'l finger',
  'r finger01': 'r finger',
};

/** Name by which a bone is matched with the game's own character. */
export function retargetBoneName(name: string | undefined): string {
  const canonical = normalizeRigBoneName(name);
  return rigBoneAliases[canonical] ?? canonical;
}

const sided = (...bones: string[]) => ['l', 'r'].flatMap((side) => bones.map((bone) => `${side} ${bone}`));

export const knownRigBones: ReadonlySet<string> = new Set([
  ...['root', 'pelvis', 'spine', 'spine1', 'neck', 'head', 'jaw'],
  ...sided('brow'),
  ...sided('thigh', 'calf', 'foot', 'toe0'),
  ...sided('clavicle', 'upperarm', 'forearm', 'hand', 'finger', 'finger01'),
  ...sided('breast'),
  'belly',
]);

export const facialBones: ReadonlySet<string> = new Set(['jaw', 'l brow', 'r brow']);

const gameFaceBones = new Set(['l lid', 'r lid', 'mouth']);

/** Bones of the face would pull at the whole head, so no vertices are bound to them by distance. */
export const takesAutomaticWeights = (name: string): boolean =>
  !facialBones.has(name) && !gameFaceBones.has(name);

/** Not collected as bones in models without bone objects. */
export const discoveryExtras: ReadonlySet<string> = new Set([
  ...['r breast', 'l breast', 'r brow', 'l brow'],
  ...['jaw', 'belly'],
]);

/** A helper node of some exporters that moves no part of the body. */
export const isDisplayOrientationName = (name: string): boolean =>
  name
    .toLowerCase()
    .replace(/\.\d+$/, '')
    .replace(/[\s_.-]+/g, '') === 'peddisplayorientation';

/** For canonical names: bones that move the whole model. */
export const isRootLikeName = (name: string): boolean =>
  /^root\s*\d*$/.test(name) || name === 'pelvis' || isDisplayOrientationName(name);

/** Colours of the weights 0, 0.25, 0.5, 0.75 and 1. */
const weightColorRamp = [0x0a1e9c, 0x00b4ff, 0x10d020, 0xffe000, 0xff1a00].map((hex) => new Color(hex));

/** Sets the colour that shows a weight. */
export function weightColor(weight: number, target: Color): Color {
  const place = Math.min(Math.max(weight, 0), 1) * (weightColorRamp.length - 1);
  const start = Math.max(Math.ceil(place) - 1, 0);
  return target.lerpColors(weightColorRamp[start]!, weightColorRamp[start + 1]!, place - start);
}
