import type { BotRecord } from '#rules/records/staffPeople.ts';

/** A bot for tests. */
export const makeBot = (traits: Partial<BotRecord> = {}): BotRecord => ({
  id: 'b1',
  userId: '200000000001',
  fullName: 'ربات 1234',
  avatarUrl: null,
  gender: null,
  age: null,
  bio: null,
  province: null,
  city: null,
  birthDateShamsi: null,
  xp: 0,
  botScoreMultiplier: null,
  botDifficulty: 'medium',
  botRealName: null,
  castleLevel: 1,
  xpMinerLevel: 0,
  gemMinerLevel: 0,
  superVip: false,
  roomGameName: null,
  roomStatus: null,
  createdAt: '2026-01-01T08:00:00.000Z',
  ...traits,
});
