import { bloodSplashConfig } from '#board-kit/effects/bloodSplash.ts';
import { defaultSkinModelUrl, tableArenaGunModelUrl } from '#board-kit/rig/skinModels.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';

export const roomModelUrl = gameMediaUrl('src/features/game/table-arena/download/3d-models/room.glb');
export const tableModelUrl = gameMediaUrl('src/features/game/table-arena/download/3d-models/table.glb');
/** One node for each kind of item. */
export const itemsModelUrl = gameMediaUrl('src/features/game/table-arena/download/3d-models/items.glb');

/** All models of the scene but the characters' skins. */
export const tableArenaModelUrls: readonly string[] = [
  roomModelUrl,
  tableModelUrl,
  itemsModelUrl,
  tableArenaGunModelUrl,
  defaultSkinModelUrl,
  bloodSplashConfig.url,
];
