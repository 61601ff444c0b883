import { mediaUrl } from '#runtime/media/mediaUrl.ts';

export const chatBarBackgroundUrl = mediaUrl('src/assets/social/chat-bar.svg');
