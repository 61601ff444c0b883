/** Lays the numbered mesh over the shown skeleton. */
export function syncNumberedOverlay() {}

export function removeNumberedOverlay() {}

export function wireNumberedOverlay() {}
