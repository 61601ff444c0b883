export function updateBoneLabels() {}
