/*
 * Resolves the address of the chat bar's background picture once, on import.
 */
import { mediaUrl } from '#media/mediaUrl.ts';

export const chatBarBackgroundUrl = mediaUrl('src/assets/social/chat-bar.svg');
