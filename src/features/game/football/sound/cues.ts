/*
 * Holds the table of the match's sounds and plays the short ones. A cue passes two gates, first
 * its cooldown and then audibility, before a random one of its files is played. The volume is the
 * product of the user's volume, the cue's gain and the force of the impact. `lastPlays` is shared
 * by all callers, so a cooldown holds across them.
 */
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { audibleVolume } from '#media/soundPlayback.ts';
import { clamp } from '#rules/plane.ts';
import { footballAsset, playFootballSound } from '../media.ts';

/** Files in `download/Audio`; of several, each play takes a random one. */
export const footballSoundFiles = {
  puckCollide: ['sfx_pucks_colliding_1', 'sfx_pucks_colliding_2', 'sfx_pucks_colliding_3'],
  ballHit: ['sfx_ball_hits_stuff_1', 'sfx_ball_hits_stuff_2', 'sfx_ball_hits_stuff_3'],
  almostDisappointment: [
    'sfx_almostGoal_disappointment_1',
    'sfx_almostGoal_disappointment_2',
    'sfx_almostGoal_disappointment_3',
  ],
  ballKick: ['sfx_ball_kick'],
  hitEdge: ['sfx_pucks_hit_edge'],
  hitPost: ['sfx_ballHitsPost'],
  goal: ['sfx_goal'],
  clock: ['sfx_clock'],
  whistleStart: ['sfx_whistle_start_game'],
  whistleEnd: ['sfx_whistle_end_game'],
  wins: ['sfx_wins'],
  yourTurn: ['sfx_your_turn'],
  crowd: ['sfx_crowd_loop'],
  chant: ['sfx_crowd_chants_1', 'sfx_crowd_chants_2', 'sfx_crowd_chants_3'],
  tension: ['sfx_almostGoal_excitement_1', 'sfx_almostGoal_excitement_2'],
} as const;

type FootballSound = keyof typeof footballSoundFiles;
/**
 * The three left out have no cooldown or gain here; crowd and chant are started in `crowd.ts`,
 * which keeps their handles.
 */
export type FootballCue = Exclude<FootballSound, 'crowd' | 'chant' | 'tension'>;

/** Least milliseconds between two plays. */
export const footballSoundCooldowns: Record<FootballCue, number> = {
  puckCollide: 45,
  ballKick: 120,
  ballHit: 55,
  hitEdge: 70,
  hitPost: 90,
  goal: 900,
  whistleStart: 800,
  whistleEnd: 800,
  wins: 1200,
  yourTurn: 500,
  almostDisappointment: 900,
  clock: 0,
};

export const footballSoundGains: Record<FootballCue, number> = {
  puckCollide: 0.6,
  ballKick: 0.75,
  ballHit: 0.42,
  hitEdge: 0.55,
  hitPost: 0.8,
  goal: 0.9,
  whistleStart: 0.9,
  whistleEnd: 0.9,
  wins: 0.9,
  yourTurn: 0.75,
  almostDisappointment: 0.8,
  clock: 0.7,
};

/** Time of the last play, from `performance.now()`. */
const lastPlays = new Map<FootballCue, number>();

export function soundUrl(sound: FootballSound): string {
  const files = footballSoundFiles[sound];
  // With three files, the index runs from 0 to 2, as `Math.random()` stays below 1.
  return footballAsset(`./download/Audio/${files[Math.floor(Math.random() * files.length)]}.mp3`);
}

/** `scale`: 0 to 1, by the force of an impact. */
export function playFootballCue(cue: FootballCue, scale = 1) {
  const now = performance.now();
  // A cue that has not been played yet counts as infinitely long ago, so it passes. `ballKick`
  // played at 0 ms is refused at 100 and accepted at 130.
  if (now - (lastPlays.get(cue) ?? -Infinity) < footballSoundCooldowns[cue]) return;
  const volume = getEffectiveSoundVolume() * footballSoundGains[cue] * clamp(scale, 0, 1);
  // Leaves before the play is noted: a silent cue must not block the first one after the sound is
  // switched on.
  if (volume <= audibleVolume) return;
  lastPlays.set(cue, now);
  playFootballSound(soundUrl(cue), volume);
}
