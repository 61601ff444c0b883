export const hokmDealTiming = {
  DECK_COUNT: 52,
  DECK_STAGGER_MS: 18,
  DECK_TWEEN_MS: 300,
  HAKEM_COUNT: 4,
  HAKEM_STAGGER_MS: 130,
  HAKEM_TWEEN_MS: 340,
  HAKEM_FLIP_MS: 180,
};
/** Duration of the deck's animation. */
export const hokmDeckIntroMs =
  (hokmDealTiming.DECK_COUNT - 1) * hokmDealTiming.DECK_STAGGER_MS + hokmDealTiming.DECK_TWEEN_MS;

/** Duration in which a completed trick is shown. */
export const gatheringMs = 950;
