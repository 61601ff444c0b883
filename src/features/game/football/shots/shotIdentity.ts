/*
 * Reduces a shot to a string that can be compared, so a shot reported twice is recognised.
 */
import type { FootballLastShot } from '#rules/football/football.ts';

/** Tells shots without an event id apart. */
export const getFootballShotKey = ({ userId, discNum, dirX, dirY, power }: FootballLastShot) =>
  [userId, discNum, dirX.toFixed(5), dirY.toFixed(5), power.toFixed(4)].join(':');

/**
 * Null without a shot.
 */
export const footballShotIdentity = (shot: FootballLastShot | null) =>
  shot && (shot.eventId ?? getFootballShotKey(shot));
