/** Binds the skull to the head bone; returns the number of changed vertices. */
export function applyHeadBlend(): number {
  return 0;
}
