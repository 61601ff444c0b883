/** Converts the setting's percentage to 0..1; an invalid value counts as full volume. */
export const voiceLevel = (volume: number) =>
  Number.isFinite(volume) ? Math.max(0, Math.min(1, volume / 100)) : 1;
