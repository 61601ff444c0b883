/*
 * Plays the short sounds of volleyball and names its beach music. Call preloadVolleyballSounds
 * early: play drops a sound whose buffer is not there yet and does not catch up on it later. Steps
 * vary between several files, while each other kind has one file with its own gain.
 */
import { getGameAudioBuffer, playCachedGameAudio, preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { VolleyballSound } from '#rules/records/realtime.ts';

const stepSounds = [
  gameMediaUrl('src/features/game/volleyball/download/audio/step-1.wav'),
  gameMediaUrl('src/features/game/volleyball/download/audio/step-2.wav'),
  gameMediaUrl('src/features/game/volleyball/download/audio/step-3.wav'),
  gameMediaUrl('src/features/game/volleyball/download/audio/step-4.wav'),
  gameMediaUrl('src/features/game/volleyball/download/audio/step-5.wav'),
  gameMediaUrl('src/features/game/volleyball/download/audio/step-6.wav'),
] as const;
const stepGain = 0.55;

/** The files are quiet, so some gains are far above 1. */
const sounds = {
  jump: { url: gameMediaUrl('src/features/game/volleyball/download/audio/jump.wav'), gain: 0.65 },
  playerHit: { url: gameMediaUrl('src/features/game/volleyball/download/audio/player-hit.wav'), gain: 2.5 },
  surfaceHit: { url: gameMediaUrl('src/features/game/volleyball/download/audio/surface-hit.wav'), gain: 13 },
};

/**
 * The music is not in the preload list below, which covers the short sounds only.
 */
export const beachMusicUrl = gameMediaUrl('src/features/game/volleyball/download/audio/music-background.mp3');
export const beachMusicGain = 0.45;

export const preloadVolleyballSounds = () =>
  preloadGameAudioUrls([...stepSounds, ...Object.values(sounds).map(({ url }) => url)]);

/**
 * Shared by all steps, whoever makes them. With 6 files the index moves on by 1 to 5, so after 4
 * comes 5, 0, 1, 2 or 3; the very first step is never file 0.
 */
let lastStep = 0;

/**
 * Silent while the page is hidden. The gain multiplies the user's volume, so a volume of 0 mutes
 * even the sounds with a high gain.
 */
function play(url: string, gain: number) {
  // Played through a media element, which it would be before it is decoded, it would come late and too quiet.
  if (!document.hidden && getGameAudioBuffer(url)) playCachedGameAudio(url, getEffectiveSoundVolume() * gain);
}

export function playVolleyballSound(kind: VolleyballSound['kind']) {
  if (kind !== 'step') return play(sounds[kind].url, sounds[kind].gain);
  // Any other step than the last one.
  lastStep = (lastStep + 1 + Math.floor(Math.random() * (stepSounds.length - 1))) % stepSounds.length;
  play(stepSounds[lastStep] ?? stepSounds[0], stepGain);
}
