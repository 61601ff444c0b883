/*
 * Lays out three volume sliders that store their values differently. The effects volume stays a
 * draft until the drag ends, the music volume is drafted and committed on each change, and the
 * voice slider works on the store by itself.
 */
import { VoiceVolumeSlider } from './VoiceVolumeSlider.tsx';
import { VolumeSlider } from './VolumeSlider.tsx';

export interface PendingVolumes {
  sound: number;
  music: number;
}

interface SoundSettingsProps {
  pending: PendingVolumes;
  /**
   * Gets only the field that changed, so the other pending volume is kept.
   */
  onChange: (changed: Partial<PendingVolumes>) => void;
  onCommit: (changed: Partial<PendingVolumes>) => void;
}

export function SoundSettings({ pending, onChange, onCommit }: SoundSettingsProps) {
  return (
    <>
      <VolumeSlider
        id="sound-volume"
        label="میزان صدای افکت‌ها"
        value={pending.sound}
        onChange={(sound) => onChange({ sound })}
        onCommit={(sound) => onCommit({ sound })}
      />
      <VolumeSlider
        id="music-volume"
        label="میزان صدای موزیک پس‌زمینه"
        value={pending.music}
        onChange={(music) => {
          onChange({ music });
          // The music's volume changes during the drag.
          onCommit({ music });
        }}
      />
      <VoiceVolumeSlider />
    </>
  );
}
