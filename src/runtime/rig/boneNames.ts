const boneAliases: Record<string, string> = {
  chest: 'spine1',
  'spine 1': 'spine1',
  'hand right': 'r hand',
  'l finger01': 'l finger',
  'r finger01': 'r finger',
};

/** One name for a bone, whatever its file calls it: " L UpperArm" and "Bip01_L_UpperArm" are "l upperarm". */
export function normalizeBoneName(name: string): string {
  const plain = name
    .toLowerCase()
    .replace(/bip01[\s_]*/g, '')
    .replace(/[_\-\s]+/g, ' ')
    .trim();
  return boneAliases[plain] ?? plain;
}

/** The shortest form of a name, for skins whose nodes were named by hand: " L UpperArm" is "lupperarm". */
export const compactBoneName = (name: string) => name.toLowerCase().replace(/[\s_.\-[\]:/]+/g, '');

/** A bone and the child whose direction tells how the bone lies. */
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

/** Nodes that a retargeted skin gets: they are turned like the base character's bones. */
export const handRightNodeName = 'hand_right';
export const chestNodeName = 'chest';
export const headNodeName = 'head';
