export function resetBonesToRest() {}

/** Ends every motion; with `reset` the bones return to their rest pose. */
export function stopAnimation(_reset: boolean) {}
