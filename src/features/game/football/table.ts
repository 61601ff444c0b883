/*
 * Holds the shared context for drawing on the pitch and the test for whether the viewer may act
 * now.
 */
import type { Scene } from 'phaser';
import { getGameNow } from '#core/match/clock.ts';
import type { FootballState } from '#rules/football/football.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { PitchView } from './pitchView.ts';
import type { ShotPlayback } from './shots/playback.ts';

/** Shared by everything that draws on the pitch. */
export interface FootballTable {
  readonly scene: Scene;
  readonly playback: ShotPlayback;
  view: PitchView;
}

/**
 * No time counts as begun, and so does the exact moment itself.
 */
export const hasBegun = (time: string | null) => !time || getGameNow() >= Date.parse(time);

/**
 * Both the match and the turn must have begun, so a future start time keeps the turn closed.
 */
export const isMyTurn = (state: FootballState | null, viewerId: UserId | null) =>
  state !== null &&
  viewerId !== null &&
  state.phase === 'playing' &&
  state.status === 'playing' &&
  state.currentTurnUserId === viewerId &&
  hasBegun(state.startsAt) &&
  hasBegun(state.turnStartedAt);
