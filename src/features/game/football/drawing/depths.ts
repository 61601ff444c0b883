/** Order of everything on the pitch, which itself is behind the canvas. The nets cover ball and discs. */
export const depths = {
  embers: 4,
  ballShadow: 5,
  trail: 6,
  ball: 7,
  discShadow: 10,
  marks: 11,
  disc: 12,
  power: 14,
  goal: 25,
  sparks: 35,
  shockwave: 38,
  goalBurst: 40,
  arrow: 60,
};
