/*
 * Installs the audio unlock for the first gesture and enables the background music on mount; the
 * buttons then change ducking, volume and suppression.
 */
import { useEffect } from 'react';
import { enableBackgroundMusic, setBackgroundMusicSuppressed } from '#core/audio/backgroundMusic.ts';
import { installFirstGestureAudioUnlock } from '#core/audio/firstGesture.ts';
import { setTalkDucking } from '#core/audio/volume.ts';
import { settingsStore } from '#core/settings/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

/** The app's music, started as by the shell. */
export function MusicScene() {
  // Passed as the effect itself, so what it returns serves as cleanup. Effects run in order, which
  // puts the unlock before the music.
  useEffect(installFirstGestureAudioUnlock, []);
  useEffect(() => {
    enableBackgroundMusic();
  }, []);
  return (
    <main className="grid min-h-dvh content-start gap-4 bg-[#8fcf7e] p-4">
      <p className="py-10">لمس کن</p>
      <Button3D text="talk" onClick={() => setTalkDucking(true)} />
      <Button3D text="listen" onClick={() => setTalkDucking(false)} />
      <Button3D text="louder" onClick={() => settingsStore.getState().setMusicVolume(100)} />
      <Button3D text="match" onClick={() => setBackgroundMusicSuppressed(true)} />
    </main>
  );
}
