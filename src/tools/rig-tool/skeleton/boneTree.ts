export function renderBoneTree() {}
