import { settingsStore } from '#core/settings/store.ts';
import { mediaUrl } from '#runtime/media/mediaUrl.ts';

export const clickSoundUrl = mediaUrl('src/assets/sound/click.wav');

export function playClickSound() {
  const sound = new Audio(clickSoundUrl);
  sound.volume = settingsStore.getState().soundVolume / 100;
  sound.play().catch(() => {});
}
