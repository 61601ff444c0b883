/*
 * Maps the names of ludo's sounds to media URLs and plays them through the shared game audio. A
 * hop has two files instead of one, so 'step' is a valid name without an entry in ludoSounds. The
 * music takes a separate path, through useMusicLoop with its own gain.
 */
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { playCachedGameAudio, preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const ludoSounds = {
  diceRoll: gameMediaUrl('src/features/game/ludo/download/audio/dice-roll.wav'),
  diceSix: gameMediaUrl('src/features/game/ludo/download/audio/dice-six.wav'),
  entry: gameMediaUrl('src/features/game/ludo/download/audio/token-entry.wav'),
  capture: gameMediaUrl('src/features/game/ludo/download/audio/token-capture.wav'),
  home: gameMediaUrl('src/features/game/ludo/download/audio/token-home.wav'),
  win: gameMediaUrl('src/features/game/ludo/download/audio/match-win.wav'),
  loss: gameMediaUrl('src/features/game/ludo/download/audio/match-loss.wav'),
};
const ludoStepSounds = [
  gameMediaUrl('src/features/game/ludo/download/audio/token-step-a.wav'),
  gameMediaUrl('src/features/game/ludo/download/audio/token-step-b.wav'),
] as const;
export type LudoSound = keyof typeof ludoSounds | 'step';

const ludoMusicUrl = gameMediaUrl('src/features/game/ludo/download/audio/sweet-serene.mp3');
const ludoMusicGain = 0.4;

/**
 * Covers the effects only; the music is not part of this list.
 */
export const preloadLudoSounds = () =>
  preloadGameAudioUrls([...Object.values(ludoSounds), ...ludoStepSounds]);

export const unlockLudoAudio = () => unlockGameAudioPlayback(ludoSounds.diceRoll);

/** `step` is the number of the hop; hops alternate between two sounds. */
export function playLudoSound(sound: LudoSound, step = 0) {
  // Sounds of a hidden page are dropped, not queued, so they do not pile up until the player
  // returns.
  if (document.hidden) return;
  // Hops 0, 2 and 4 take the first file, 1 and 3 the second. Other sounds ignore the step.
  const url = sound === 'step' ? ludoStepSounds[step % 2 === 0 ? 0 : 1] : ludoSounds[sound];
  playCachedGameAudio(url, getEffectiveSoundVolume());
}

export const useLudoMusic = (isActive: boolean) => useMusicLoop(ludoMusicUrl, ludoMusicGain, isActive);
