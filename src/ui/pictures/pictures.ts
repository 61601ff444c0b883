/*
 * Builds the addresses of the kit's pictures once, when the module is first imported, so that
 * components share them as constants. The mascots' moods are numbered from 1 but the array counts
 * from 0: mood 5 is `dialogMascotImages[4]`. Reordering the entries would therefore change which
 * mood an index shows.
 */
import { mediaUrl } from '#media/mediaUrl.ts';

export const plusIconUrl = mediaUrl('src/assets/kit/plus.svg');
export const muteIconUrl = mediaUrl('src/assets/kit/mute.svg');
export const micIconUrl = mediaUrl('src/assets/kit/mic.svg');
export const dialogCloseIconUrl = mediaUrl('src/assets/kit/close.svg');
export const sheetTopImageUrl = mediaUrl('src/assets/kit/sheet-top.svg');
export const sheetBackgroundImageUrl = mediaUrl('src/assets/kit/sheet-background.png');
export const appBackgroundImageUrl = mediaUrl('src/assets/kit/app-background.webp');

/** Moods: 1 greeting, 2 cheering, 3 worried, 4 announcing, 5 pointing, 6 thinking, 7 sleeping, 8 proud. */
export const dialogMascotImages = [
  mediaUrl('src/assets/kit/mascot-1.png'),
  mediaUrl('src/assets/kit/mascot-2.png'),
  mediaUrl('src/assets/kit/mascot-3.png'),
  mediaUrl('src/assets/kit/mascot-4.png'),
  mediaUrl('src/assets/kit/mascot-5.png'),
  mediaUrl('src/assets/kit/mascot-6.png'),
  mediaUrl('src/assets/kit/mascot-7.png'),
  mediaUrl('src/assets/kit/mascot-8.png'),
] as const;
