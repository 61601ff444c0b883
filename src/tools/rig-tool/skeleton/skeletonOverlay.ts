/** Draws joints and bones of the new model. */
export function buildSkeletonOverlay() {}

/** Places joints and bones at the model's current pose. */
export function updateSkeletonOverlay() {}
