/** From the setting's percents to 0..1; whatever is no number counts as loud. */
export const voiceLevel = (volume: number) =>
  Number.isFinite(volume) ? Math.max(0, Math.min(1, volume / 100)) : 1;
