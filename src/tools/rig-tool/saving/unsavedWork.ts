/** Changes of weights and textures, which no click repeats. */
let changes = 0;
let savedChanges = 0;

export function noteChange() {
  changes += 1;
}

export const countChanges = () => changes;

/** Without a count nothing of the present model is unsaved. */
export function markSaved(count = changes) {
  savedChanges = count;
}

export const hasUnsavedWork = () => changes !== savedChanges;
