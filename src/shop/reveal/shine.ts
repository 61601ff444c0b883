import { mediaUrl } from '#media/mediaUrl.ts';

/** Golden rays behind something new; they may be turned. */
export const shineUrl = mediaUrl('src/assets/shop/shine.webp');
