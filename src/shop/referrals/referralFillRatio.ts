/**
 * How much of the track is filled, 0 to 1. Every step has the same length, however many invitations it takes.
 * `thresholds` must be sorted, ascending.
 */
export function referralFillRatio(invitedCount: number, thresholds: readonly number[]): number {
  if (invitedCount <= 0 || thresholds.length === 0) return 0;
  const step = thresholds.findIndex((threshold) => invitedCount < threshold);
  if (step === -1) return 1;
  const start = thresholds[step - 1] ?? 0;
  const span = (thresholds[step] ?? 0) - start;
  const fraction = span > 0 ? (invitedCount - start) / span : 0;
  return (step + fraction) / thresholds.length;
}
