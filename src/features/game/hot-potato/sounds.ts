/*
 * Defines the game's cues and music and connects them to the shared audio helpers. The cue table
 * feeds both the player and the preloading, so a new entry is covered by both.
 */
import { createCuePlayer } from '#board-kit/soundCues.ts';
import { preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const sounds = {
  beep: {
    url: gameMediaUrl('src/features/game/hot-potato/download/audio/beep.mp3'),
    gain: 0.55,
    cooldownMs: 40,
  },
  throw: {
    url: gameMediaUrl('src/features/game/hot-potato/download/audio/Throw.mp3'),
    gain: 0.85,
    cooldownMs: 200,
  },
  boom: {
    url: gameMediaUrl('src/features/game/hot-potato/download/audio/booms.mp3'),
    gain: 1,
    cooldownMs: 400,
  },
};

export const hotPotatoMusic = {
  url: gameMediaUrl('src/features/game/hot-potato/download/audio/music-background.mp3'),
  gain: 0.35,
};

/**
 * The music is not a cue, so its URL has to be added by hand.
 */
export const preloadHotPotatoSounds = () =>
  preloadGameAudioUrls([...Object.values(sounds).map(({ url }) => url), hotPotatoMusic.url]);

/**
 * Any one cue's URL serves here; beep is the one passed.
 */
export const unlockHotPotatoAudio = () => unlockGameAudioPlayback(sounds.beep.url);

export const playBombSound = createCuePlayer(sounds);
