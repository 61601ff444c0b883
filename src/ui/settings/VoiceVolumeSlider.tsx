import { useStore } from 'zustand';
import { settingsStore } from '#core/settings/store.ts';
import { VolumeSlider } from './VolumeSlider.tsx';

/** How loud the other players' voices are; at 0 they are not heard at all. */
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
