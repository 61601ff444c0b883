/** Applies all display options to the shown model. */
export function refreshDisplay() {}

/** Drops the see-through copies, as materials have changed. */
export function disposeXrayMaterials() {}

export function wireDisplay() {}
