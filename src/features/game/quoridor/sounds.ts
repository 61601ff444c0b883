/*
 * Plays the effects and music of the board. Effects go through one function, which drops them
 * while the page is hidden, scales them by the current sound volume and picks the file; steps
 * alternate between two files by a counter that the whole module shares.
 */
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { playCachedGameAudio, preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const stepSounds = [
  gameMediaUrl('src/features/game/quoridor/download/audio/pawn-step-a.wav'),
  gameMediaUrl('src/features/game/quoridor/download/audio/pawn-step-b.wav'),
] as const;
const quoridorSounds = {
  jump: gameMediaUrl('src/features/game/quoridor/download/audio/pawn-jump.wav'),
  wallPickup: gameMediaUrl('src/features/game/quoridor/download/audio/wall-pickup.wav'),
  wallPlacement: gameMediaUrl('src/features/game/quoridor/download/audio/wall-placement.wav'),
  invalidAction: gameMediaUrl('src/features/game/quoridor/download/audio/invalid-action.wav'),
  yourTurn: gameMediaUrl('src/features/game/quoridor/download/audio/your-turn.wav'),
};
/**
 * A step is not a key of the table because its file is chosen at play time.
 */
type QuoridorSound = keyof typeof quoridorSounds | 'step';

const musicUrl = gameMediaUrl('src/features/game/quoridor/download/audio/forgotten-memories.mp3');
const quoridorMusicVolume = 0.28;
const quoridorWallPlacementGain = 0.5;

let stepCount = 0;

/** Alternates between the two step sounds. */
function nextStepSound(): string {
  // Raised before use: 1 gives the first sound, 2 the second, 3 the first again.
  stepCount += 1;
  return stepSounds[stepCount % 2 === 1 ? 0 : 1];
}

export const preloadQuoridorSounds = () =>
  preloadGameAudioUrls([...stepSounds, ...Object.values(quoridorSounds)]);

export const unlockQuoridorAudio = () => unlockGameAudioPlayback(stepSounds[0]);

export function playQuoridorSound(sound: QuoridorSound) {
  // Returning here also keeps a hidden step from advancing the alternation.
  if (document.hidden) return;
  // At a sound volume of 0.8 a wall placement plays at 0.4, other effects at 0.8.
  const volume = getEffectiveSoundVolume() * (sound === 'wallPlacement' ? quoridorWallPlacementGain : 1);
  playCachedGameAudio(sound === 'step' ? nextStepSound() : quoridorSounds[sound], volume);
}

export const useQuoridorMusic = (isActive: boolean) => useMusicLoop(musicUrl, quoridorMusicVolume, isActive);
