import { playCachedGameAudio, preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#runtime/media/gameMediaUrl.ts';
import { audibleVolume } from '#runtime/media/soundPlayback.ts';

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

export type BombSound = keyof typeof sounds;

export const hotPotatoMusic = {
  url: gameMediaUrl('src/features/game/hot-potato/download/audio/music-background.mp3'),
  gain: 0.35,
};

/** Time of the last play, from `performance.now()`. */
const lastPlays = new Map<BombSound, number>();

export const preloadHotPotatoSounds = () =>
  preloadGameAudioUrls([...Object.values(sounds).map(({ url }) => url), hotPotatoMusic.url]);

export const unlockHotPotatoAudio = () => unlockGameAudioPlayback(sounds.beep.url);

export function playBombSound(sound: BombSound) {
  const { cooldownMs, gain, url } = sounds[sound];
  const now = performance.now();
  const volume = Math.min(1, getEffectiveSoundVolume() * gain);
  if (volume <= audibleVolume || now - (lastPlays.get(sound) ?? -Infinity) < cooldownMs) return;
  lastPlays.set(sound, now);
  playCachedGameAudio(url, volume);
}
