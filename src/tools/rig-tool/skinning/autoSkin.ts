/** Replaces the model's meshes by copies that are bound to the nearest bones. */
export function autoSkinModel() {}

/** Shows the model's own meshes again. */
export function revertAutoSkin(_refresh = true) {}

export function updateAutoSkinControls() {}

export function wireAutoSkin() {}
