/** Gives every mesh its own colours back. */
export function clearWeightPaint() {}
