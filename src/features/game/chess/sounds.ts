/*
 * Connects chess to the shared audio code: short effects are preloaded and played from the cache,
 * while the music runs as a loop with its own gain.
 */
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import { playCachedGameAudio, preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

const chessSounds = {
  move: gameMediaUrl('src/features/game/chess/download/audio/chess-move.wav'),
  capture: gameMediaUrl('src/features/game/chess/download/audio/chess-capture.wav'),
  checkmate: gameMediaUrl('src/features/game/chess/download/audio/chess-checkmate.wav'),
};
/**
 * Follows the keys above, so a new entry there can be played and is preloaded without further
 * changes.
 */
type ChessSound = keyof typeof chessSounds;

const musicUrl = gameMediaUrl('src/features/game/chess/download/audio/forgotten-memories.mp3');
const chessMusicGain = 0.4;

export const preloadChessSounds = () => preloadGameAudioUrls(Object.values(chessSounds));

/**
 * The volume is read at each call, so a changed setting applies from the next sound.
 */
export const playChessSound = (sound: ChessSound) =>
  playCachedGameAudio(chessSounds[sound], getEffectiveSoundVolume());

export const useChessMusic = (isActive: boolean) => useMusicLoop(musicUrl, chessMusicGain, isActive);
