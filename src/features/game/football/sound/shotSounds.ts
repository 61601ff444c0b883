/*
 * Turns what happens in a football shot into sound cues. The impacts of a simulation step are
 * reduced to one per kind, and their force sets the loudness; a kick silences the turn clock
 * first, and a goal ends the tension.
 */
import type { FootballImpactEvent } from '#rules/football/impacts.ts';
import { footballMaxShotSpeed } from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';
import { playFootballCue } from './cues.ts';
import { playDiscClack } from './discClack.ts';
import { lockTension } from './tension.ts';
import { stopTurnClock } from './turnClock.ts';

/** 0.06 to 1. */
export const impactLoudness = (impact: number) =>
  0.06 + 0.94 * clamp(impact / (1.15 * footballMaxShotSpeed), 0, 1) ** 1.25;

/** The impacts of one step of the simulation, of which the strongest of each kind is heard. */
export function playFootballImpactSounds(events: readonly FootballImpactEvent[]) {
  const strongest = new Map<FootballImpactEvent['kind'], number>();
  // Two clacks of 3 and 9 in the same step leave one of 9, so a crowded step doesn't pile up
  // copies of a sound.
  for (const { impact, kind } of events) strongest.set(kind, Math.max(impact, strongest.get(kind) ?? 0));
  for (const [kind, impact] of strongest) {
    const loudness = impactLoudness(impact);
    if (kind === 'clack') playDiscClack(impact, loudness);
    else if (kind === 'kick') playFootballCue('ballHit', 0.75 * loudness);
    else playFootballCue(kind === 'post' ? 'hitPost' : 'hitEdge', loudness);
  }
}

export function playShotKickSound() {
  stopTurnClock();
  playFootballCue('ballKick');
}

export function playGoalSound() {
  // Locked as well as stopped, so later raises in this shot stay silent.
  lockTension();
  playFootballCue('goal');
}

export const playWhistleStart = () => playFootballCue('whistleStart');

export const playWhistleEnd = () => playFootballCue('whistleEnd');
