/** Forgets all edits, for another model or another geometry. */
export function resetWeightEditing() {}

export function endBrushStroke() {}

/** The click on a vertex while the weight tool is on. */
export function clickVertexWeight(_event: PointerEvent) {}

export function wireWeightEditing() {}
