/*
 * Defines the cues and the music of this game and binds them to the shared audio helpers. The keys
 * of the cue table double as the sound names, so the planner can ask for nothing that has no entry
 * here.
 */
import { createCuePlayer, type SoundCue } from '#board-kit/soundCues.ts';
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const hokmSounds = {
  cardDeal: {
    url: gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/carddeal.mp3'),
    gain: 0.6,
    cooldownMs: 70,
  },
  dealFour: {
    url: gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/topoint4.mp3'),
    gain: 0.75,
    cooldownMs: 800,
  },
  ding: {
    url: gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/ding.mp3'),
    gain: 0.7,
    cooldownMs: 400,
  },
  win: {
    url: gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/win.mp3'),
    gain: 0.9,
    cooldownMs: 600,
  },
  lost: {
    url: gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/lost.mp3'),
    gain: 0.9,
    cooldownMs: 600,
  },
} satisfies Record<string, SoundCue>;
export type HokmSound = keyof typeof hokmSounds;

const musicUrl = gameMediaUrl('src/features/game/hokm-pasoor/download/Audio/music-background.mp3');
/**
 * Below the gain of every cue, the quietest being 0.6.
 */
const musicGain = 0.35;

/**
 * Covers the cues but not the music, whose address is not in the table.
 */
export const preloadHokmSounds = () => preloadGameAudioUrls(Object.values(hokmSounds).map(({ url }) => url));

export const unlockHokmAudio = () => unlockGameAudioPlayback(hokmSounds.cardDeal.url);

export const playHokmSound = createCuePlayer(hokmSounds);

export const useHokmMusic = (isActive: boolean) => useMusicLoop(musicUrl, musicGain, isActive);
