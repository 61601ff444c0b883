/*
 * Binds a VolumeSlider straight to the stored voice volume. Without onCommit, each change during a
 * drag is stored at once, and there is no draft to discard.
 */
import { useStore } from 'zustand';
import { settingsStore } from '#core/settings/store.ts';
import { VolumeSlider } from './VolumeSlider.tsx';

/** Volume of other players in voice chat; 0 turns it off. */
export function VoiceVolumeSlider({ id = 'voice-volume' }: { id?: string }) {
  const voiceVolume = useStore(settingsStore, (state) => state.voiceVolume);
  const setVoiceVolume = useStore(settingsStore, (state) => state.setVoiceVolume);
  return (
    <VolumeSlider
      id={id}
      label="میزان صدای بازیکنان"
      value={voiceVolume}
      showMuteIcon
      onChange={setVoiceVolume}
    />
  );
}
