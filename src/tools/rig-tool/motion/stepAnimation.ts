export function stepAnimation(_seconds: number) {}
