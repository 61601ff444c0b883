import { gameMediaUrl, isGameMediaSource } from '#runtime/media/gameMediaUrl.ts';
import { tableArenaSkinIds } from '#runtime/rules/characterSkins.ts';

const modelFolder = 'src/features/game/table-arena/download/3d-models';

/** The body that all 3D characters share; skins borrow its movements. */
export const defaultSkinModelUrl = gameMediaUrl(`${modelFolder}/player.glb`);

/** Skin id to the asset key of its model, in the shop's order. */
export const tableArenaSkinModels: ReadonlyMap<string, string> = new Map(
  tableArenaSkinIds.flatMap((id) => {
    const source = `${modelFolder}/skins/${id}_rigged.glb`;
    return isGameMediaSource(source) ? [[id, gameMediaUrl(source)]] : [];
  }),
);

export const allSkinModelUrls = (): string[] => [...tableArenaSkinModels.values()];

/** The default body for anyone without a known skin. */
export const skinModelUrl = (skinId: string | null | undefined): string =>
  tableArenaSkinModels.get(skinId ?? '') ?? defaultSkinModelUrl;
