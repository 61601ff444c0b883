/*
 * Resolves the addresses of the social pages' icons, tab shapes and banner through `mediaUrl`,
 * once, when the module is first imported, so that importers share plain constants.
 */
import { mediaUrl } from '#media/mediaUrl.ts';

export const sendIconUrl = mediaUrl('src/assets/social/send.svg');
export const attachFileIconUrl = mediaUrl('src/assets/social/attach.svg');
export const supportIconUrl = mediaUrl('src/assets/social/support.svg');
export const backIconUrl = mediaUrl('src/assets/rooms/back.png');
export const activeTabUrl = mediaUrl('src/assets/social/tab-active.svg');
export const inactiveTabUrl = mediaUrl('src/assets/social/tab-inactive.svg');
export const tabBannerUrl = mediaUrl('src/assets/social/banner.svg');
