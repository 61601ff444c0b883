const boneAliases: Record<string, string> = {
  chest: 'spine1',
  'spine 1': 'spine1',
  'hand right': 'r hand',
  'l finger01': 'l finger',
  'r finger01': 'r finger',
};

/** Normalises the naming of different files: " L UpperArm" and "Bip01_L_UpperArm" become "l upperarm". */
export function normalizeBoneName(name: string): string {
  const plain = name
    .toLowerCase()
    .replace(/bip01[\s_]*/g, '')
    .replace(/[_\-\s]+/g, ' ')
    .trim();
  return boneAliases[plain] ?? plain;
}

/** Removes all separators, for skins whose nodes were named by hand: " L UpperArm" becomes "lupperarm". */
export const compactBoneName = (name: string) => name.toLowerCase().replace(/[\s_.\-[\]:/]+/g, '');

/** By bone: the child that determines the bone's direction. */
export const retargetBoneChain: Record<string, string> = {
  spine: 'spine1',
  spine1: 'neck',
  neck: 'head',
  'l upperarm': 'l forearm',
  'l forearm': 'l hand',
  'l hand': 'l finger',
  'r upperarm': 'r forearm',
  'r forearm': 'r hand',
  'r hand': 'r finger',
  'l thigh': 'l calf',
  'l calf': 'l foot',
  'l foot': 'l toe0',
  'r thigh': 'r calf',
  'r calf': 'r foot',
  'r foot': 'r toe0',
};

/** Nodes that are added to a retargeted skin, with the orientation of the base character's bones. */
export const handRightNodeName = 'hand_right';
export const chestNodeName = 'chest';
export const headNodeName = 'head';
