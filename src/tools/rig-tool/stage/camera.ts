import type { Object3D } from 'three';

/** Scales a model to the height of the stage and places it on the ground. */
export function frameModel(_model: Object3D, _options: { preserveView?: boolean } = {}) {}

/** Moves the view by the held keys. */
export function flyStep(_seconds: number) {}

/** Advances the turn to a view that was chosen by dragging with Alt held. */
export function stepViewSnap(_seconds: number) {}

/** Fits the picture to the size of the viewport. */
export function resizeStage() {}

export function wireCamera() {}
