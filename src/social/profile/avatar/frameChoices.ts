import { type AvatarFrameId, avatarFrames } from '#people/avatar/avatarFrames.ts';
import type { ItemInventory, ShopItem } from '#rules/records/shop.ts';

export interface FrameChoice {
  id: AvatarFrameId;
  name: string;
  /** Says where the frame can be had; missing when the user may wear it. */
  lock?: string;
}

const frameIds = Object.keys(avatarFrames) as AvatarFrameId[];

/** Free frame, subscribers' frame, then those that the user owns or can buy. */
export function listFrameChoices(
  inventory: ItemInventory | undefined,
  shop: ShopItem[] | undefined,
  hasSubscription: boolean,
): FrameChoice[] {
  return frameIds.flatMap((id): FrameChoice[] => {
    if (id === 'default') return [{ id, name: avatarFrames.default.name }];
    if (id === 'premium') {
      return [{ id, name: avatarFrames.premium.name, ...(!hasSubscription && { lock: 'اشتراک ویژه' }) }];
    }
    const owned = inventory?.items.find((item) => item.id === id);
    const offered = shop?.find((item) => item.id === id);
    const name = owned?.name ?? offered?.name;
    if (name === undefined) return [];
    return [{ id, name, ...(!owned && !offered?.owned && { lock: 'در فروشگاه' }) }];
  });
}
