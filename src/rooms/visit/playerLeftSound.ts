/*
 * Loads and plays one sound through the shared game audio, using the same URL for both.
 */
import { loadGameAudio, playCachedGameAudio } from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { mediaUrl } from '#media/mediaUrl.ts';

const playerLeftSoundUrl = mediaUrl('src/assets/sound/player-left.mp3');

export const preloadPlayerLeftSound = () => loadGameAudio(playerLeftSoundUrl);

/**
 * The volume is read anew for each play.
 */
export const playPlayerLeftSound = () => playCachedGameAudio(playerLeftSoundUrl, getEffectiveSoundVolume());
