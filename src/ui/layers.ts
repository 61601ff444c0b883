/** Layers over the page, from the lowest to the highest. Inside a component its own z-indexes apply. */
const order = [
  'banner',
  /** Header and navigation bar. */
  'frame',
  'dialog',
  'sheet',
  /** A dialog opened from another dialog or sheet; also tooltips. */
  'upperDialog',
  'topDialog',
  'menu',
  /** Elements that move over the page, such as a dragged piece. */
  'held',
  'announcement',
  'signIn',
  'lockdown',
  /** The staff's sign-in form, during a lockdown. */
  'staffSignIn',
  /** Short questions of the app itself, which may appear over all of the above. */
  'question',
  'restriction',
  /** Elements that must stay usable during a restriction. */
  'wayOut',
  'floatingButton',
  'guide',
  'picture',
  /** Splash screen; index.html repeats its number. */
  'splash',
  /** Blocks the app until it is resolved: a lost connection, a forced update, a game's tutorial. */
  'cover',
  'toast',
] as const;

export type Layer = (typeof order)[number];

/** The z-index of a layer. */
export const layerIndex = (layer: Layer): number => 10 * (order.indexOf(layer) + 1);
