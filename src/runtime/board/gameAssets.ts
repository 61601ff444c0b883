import { preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { preloadMediaUrls } from '#core/preloadMedia.ts';
import { prepareCardAtlas } from '#cosmetics/cardAtlas.ts';
import { type PreloadProgress, preloadAssetGroups } from '#runtime/media/assetManager.ts';
import { preloadFootballAssets } from '#runtime/media/footballMedia.ts';
import { gameMediaFiles } from '#runtime/media/gameMediaFiles.generated.ts';
import { type GameMediaSource, gameMediaUrl } from '#runtime/media/gameMediaUrl.ts';
import { isSoundAssetUrl } from '#runtime/media/soundSource.ts';

export const boardGameBackdropUrl = gameMediaUrl('src/features/game/board-game/download/forest-board.jpg');

/** The body that all 3D characters share; skins borrow its movements. */
export const defaultCharacterModelUrl = gameMediaUrl(
  'src/features/game/table-arena/download/3d-models/player.glb',
);

/** Bundles of the games that need more than their own. */
const sharedBundleGroups: Record<string, readonly string[]> = {
  chess: ['game:chess', 'game:board_game'],
  ludo: ['game:ludo', 'game:board_game'],
  quoridor: ['game:quoridor', 'game:board_game'],
  tic_tac_toe: ['game:tic_tac_toe', 'game:board_game'],
  arena_3d: ['game:shared_character', 'game:arena_3d'],
  color_floor: ['game:shared_character', 'game:arena_3d', 'game:color_floor'],
  volleyball: ['game:shared_character'],
  laser_runner: ['game:shared_character'],
  table_arena: ['game:table_arena', 'game:shared_character'],
  hot_potato: ['game:hot_potato', 'game:table_arena', 'game:shared_character'],
};

export const getGameBundleGroups = (slug: string): readonly string[] =>
  sharedBundleGroups[slug] ?? [`game:${slug}`];

/** The games whose players are the shared character, with the folders of their other media. */
const characterGames: Record<string, readonly string[]> = {
  arena_3d: ['arena_3d'],
  color_floor: ['arena_3d', 'color_floor'],
  volleyball: [],
  laser_runner: [],
};

const isGameMediaSource = (source: string): source is GameMediaSource => source in gameMediaFiles;

/** Media of the game's own folder, which is named like the slug, with hyphens. */
function listFolder(slug: string): string[] {
  const folder = `src/features/game/${slug.replaceAll('_', '-')}/download/`;
  return Object.keys(gameMediaFiles)
    .filter((source) => source.startsWith(folder))
    .filter(isGameMediaSource)
    .map(gameMediaUrl);
}

/** What a game draws and plays, by asset key. */
export function listGameAssetUrls(slug: string): string[] {
  if (!slug) return [];
  const characterFolders = characterGames[slug];
  if (characterFolders) return [defaultCharacterModelUrl, ...characterFolders.flatMap(listFolder)];
  const hasBackdrop = getGameBundleGroups(slug).includes('game:board_game');
  return hasBackdrop ? [...listFolder(slug), boardGameBackdropUrl] : listFolder(slug);
}

/** The lobby shows a download bar for such games only. */
export const hasGameAssets = (slug: string) => listGameAssetUrls(slug).length > 0;

const preloadSounds = (slug: string) => preloadGameAudioUrls(listGameAssetUrls(slug).filter(isSoundAssetUrl));

/** Games whose boards fetch their own pictures and models, or keep media in a form of their own. */
const ownPreloaders: Record<string, (slug: string) => Promise<unknown>> = {
  football: preloadFootballAssets,
  hokm_pasoor: (slug) => Promise.all([preloadSounds(slug), prepareCardAtlas()]),
  hot_potato: preloadSounds,
  disco_party: preloadSounds,
  table_arena: preloadSounds,
};

const loadedGames = new Set<string>();

/** Since the page began: all that a match of the game needs is in memory. */
export const isGameLoaded = (slug: string) => loadedGames.has(slug);

/** Ends when a match of the game can begin at once; fails when the media server cannot be reached. */
export async function preloadGameAssets(
  slug: string | undefined,
  onProgress: PreloadProgress = () => {},
): Promise<void> {
  if (slug) {
    await preloadAssetGroups([...getGameBundleGroups(slug)], onProgress);
    const preload = ownPreloaders[slug] ?? ((game) => preloadMediaUrls(listGameAssetUrls(game)));
    await preload(slug);
    loadedGames.add(slug);
  }
  onProgress(100);
}
