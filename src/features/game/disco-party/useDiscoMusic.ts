/*
 * Ties the music to the component's life: one effect preloads it, follows the volume settings and
 * releases it on unmount, the other starts and stops it with `isPlaying`.
 */
import { useEffect } from 'react';
import { settingsStore } from '#core/settings/store.ts';
import { preloadDiscoPartyMusic, refreshDiscoMusic, startDiscoMusic, stopDiscoMusic } from './music.ts';

/** Plays the music while the match runs, and releases it with the board. */
export function useDiscoMusic(isPlaying: boolean) {
  useEffect(() => {
    // The match may begin before the file is there; this refresh then starts the music.
    preloadDiscoPartyMusic().then(refreshDiscoMusic);
    const stopFollowing = settingsStore.subscribe((settings, before) => {
      const isChanged =
        settings.musicVolume !== before.musicVolume || settings.soundVolume !== before.soundVolume;
      if (isChanged) refreshDiscoMusic();
    });
    return () => {
      stopFollowing();
      stopDiscoMusic(true);
    };
  }, []);

  useEffect(() => {
    if (isPlaying) startDiscoMusic();
    else stopDiscoMusic(false);
  }, [isPlaying]);
}
