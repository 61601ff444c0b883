/** Size of the sprite sheet in pixels, and the area of each sprite: x, y, width, height. */
export const uiSpriteSheetSize = { width: 504, height: 1210 };

export const uiSpriteAtlas = {
  audio: [0, 0, 200, 200],
  history: [202, 0, 200, 200],
  gem: [404, 0, 100, 100],
  home: [0, 202, 200, 200],
  leaderboard: [202, 202, 200, 200],
  level: [404, 202, 100, 100],
  lock: [0, 404, 200, 200],
  member: [202, 404, 200, 200],
  owner: [404, 404, 100, 100],
  'member-active': [0, 606, 200, 200],
  notifications: [202, 606, 200, 200],
  verified: [404, 606, 100, 100],
  settings: [0, 808, 200, 200],
  shop: [202, 808, 200, 200],
  social: [0, 1010, 200, 200],
  stats: [202, 1010, 200, 200],
} as const;

export type SpriteName = keyof typeof uiSpriteAtlas;
