/*
 * Holds the name and animation of each avatar frame and decides which one a user wears. The record
 * is keyed by the id type, so a new id does not compile until it has an entry here.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { findCatalogueItem, iceFrameItemId, lavaFrameItemId } from '#rules/items.ts';

export interface AvatarFrame {
  /** Persian. */
  name: string;
  /** Media address of the dotLottie animation. */
  src: string;
  kind: 'lottie';
  animated: boolean;
}

export type AvatarFrameId = 'default' | 'premium' | typeof iceFrameItemId | typeof lavaFrameItemId;

export const avatarFrames: Record<AvatarFrameId, AvatarFrame> = {
  default: {
    name: 'فریم پیش‌فرض',
    src: mediaUrl('src/assets/avatars/frame-default.lottie'),
    kind: 'lottie',
    animated: false,
  },
  premium: {
    name: 'فریم ویژه',
    src: mediaUrl('src/assets/avatars/frame-premium.lottie'),
    kind: 'lottie',
    animated: true,
  },
  [iceFrameItemId]: {
    name: findCatalogueItem(iceFrameItemId)?.name ?? 'فریم یخ',
    src: mediaUrl('src/assets/avatars/frame-ice.lottie'),
    kind: 'lottie',
    animated: false,
  },
  [lavaFrameItemId]: {
    name: findCatalogueItem(lavaFrameItemId)?.name ?? 'فریم مذاب',
    src: mediaUrl('src/assets/avatars/frame-lava.lottie'),
    kind: 'lottie',
    animated: false,
  },
};

/**
 * "premium" is left out on purpose: a stored "premium" then falls through to the subscription
 * check. A new selectable frame must be added here, or its selection is ignored.
 */
const chosenFrames: readonly string[] = ['default', iceFrameItemId, lavaFrameItemId];

const isChosenFrame = (selection: string | null | undefined): selection is AvatarFrameId =>
  chosenFrames.includes(selection ?? '');

/** "premium" is the default of subscribers and needs a subscription. */
export function resolveAvatarFrameId(
  selection: string | null | undefined,
  hasSubscription: boolean,
): AvatarFrameId {
  // A chosen frame is returned without regard to the subscription, so a subscriber who picked
  // "default" keeps it. An unknown id gives "premium" with a subscription and "default" without.
  if (isChosenFrame(selection)) return selection;
  return hasSubscription ? 'premium' : 'default';
}
