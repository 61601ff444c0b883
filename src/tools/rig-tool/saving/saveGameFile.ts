export const gameFilesEndpoint = '/__model-viewer/game-files';

/** Marks files that this page saved: they keep their weights when they are opened again. */
export const modelViewerEditedKey = 'nuvaroModelViewerEdited';

export function updateSaveButton() {}

export function wireSaving() {}
