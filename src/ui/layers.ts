/** What lies over the page, from the lowest to the highest. Layers inside one component are its own affair. */
const order = [
  'banner',
  /** Header and navigation bar. */
  'frame',
  'dialog',
  'sheet',
  /** A dialog that another dialog or a sheet has opened, and bubbles beside what they belong to. */
  'upperDialog',
  'topDialog',
  'menu',
  /** What a finger carries. */
  'held',
  'announcement',
  'signIn',
  'lockdown',
  /** Staff sign in over a lockdown. */
  'staffSignIn',
  /** Small questions of the app itself, which may come over all of the above. */
  'question',
  'restriction',
  /** The few ways out of a restriction. */
  'wayOut',
  'floatingButton',
  'guide',
  'picture',
  /** The start picture, whose number stands in index.html too. */
  'splash',
  /** Nothing goes on before it is answered: a lost connection, a forced update, a game's tutorial. */
  'cover',
  'toast',
] as const;

export type Layer = (typeof order)[number];

/** The z-index of a layer. */
export const layerIndex = (layer: Layer): number => 10 * (order.indexOf(layer) + 1);
