import type { CharacterPlayer } from '#rules/records/realtime.ts';
import type { SeatedPlayer } from '../games/module.ts';

/** What the phones need to draw a player's 3D character. */
export const characterPlayer = ({
  avatarUrl,
  id,
  seatIndex,
  skinItemId,
  userId,
}: SeatedPlayer): CharacterPlayer => ({ id, userId, avatarUrl, seatIndex, skinItemId });
