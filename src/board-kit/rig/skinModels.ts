import { gameMediaUrl, isGameMediaSource } from '#media/gameMediaUrl.ts';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';

const modelFolder = 'src/features/game/table-arena/download/3d-models';

/** The body that all 3D characters share; skins use its animations. */
export const defaultSkinModelUrl = gameMediaUrl(`${modelFolder}/player.glb`);

/** The revolver of the table arena; `gunGripConfig` is in its coordinates. */
export const tableArenaGunModelUrl = gameMediaUrl(`${modelFolder}/gun.glb`);

/** Asset key of each skin's model by skin id, in the shop's order. */
export const tableArenaSkinModels: ReadonlyMap<string, string> = new Map(
  tableArenaSkinIds.flatMap((id) => {
    const source = `${modelFolder}/skins/${id}_rigged.glb`;
    return isGameMediaSource(source) ? [[id, gameMediaUrl(source)]] : [];
  }),
);

export const allSkinModelUrls = (): string[] => [...tableArenaSkinModels.values()];

/** The default body for an unknown or missing skin. */
export const skinModelUrl = (skinId: string | null | undefined): string =>
  tableArenaSkinModels.get(skinId ?? '') ?? defaultSkinModelUrl;
