import { preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { preloadMediaUrls } from '#core/preloadMedia.ts';
import { gameMediaFiles } from '#media/gameMediaFiles.generated.ts';
import { gameMediaUrl, isGameMediaSource } from '#media/gameMediaUrl.ts';
import { isSoundAssetUrl } from '#media/soundSource.ts';
import { defaultSkinModelUrl } from './rig/skinModels.ts';

/** A game's pictures, models and sounds. */
export interface GameMedia {
  /** Ids of the bundles that contain them. */
  bundles: readonly string[];
  /** Asset keys. */
  urls: readonly string[];
  /** Decodes them after the bundles have been downloaded. */
  preload(urls: readonly string[]): Promise<unknown>;
  /** Frees what a game keeps itself of that; when missing, it keeps nothing. */
  release?(): void;
}

export const boardGameBackdropUrl = gameMediaUrl('src/features/game/board-game/download/forest-board.jpg');

/** Asset keys of the media in a game's `download` folder. */
function listFolder(folder: string): string[] {
  const path = `src/features/game/${folder}/download/`;
  return Object.keys(gameMediaFiles)
    .filter((source) => source.startsWith(path))
    .filter(isGameMediaSource)
    .map(gameMediaUrl);
}

const bundleOf = (folder: string) => `game:${folder.replaceAll('-', '_')}`;

export const ownMedia = (folder: string): GameMedia => ({
  bundles: [bundleOf(folder)],
  urls: listFolder(folder),
  preload: preloadMediaUrls,
});

/** For board games, which share the forest background. */
export const boardGameMedia = (folder: string): GameMedia => ({
  bundles: [bundleOf(folder), 'game:board_game'],
  urls: [...listFolder(folder), boardGameBackdropUrl],
  preload: preloadMediaUrls,
});

/** For games with the shared 3D character; `folders` contain the rest. */
export const characterGameMedia = (...folders: string[]): GameMedia => ({
  bundles: ['game:shared_character', ...folders.map(bundleOf)],
  urls: [defaultSkinModelUrl, ...folders.flatMap(listFolder)],
  preload: preloadMediaUrls,
});

/** For boards that load their pictures and models themselves. */
export const preloadSoundsOf = (urls: readonly string[]) =>
  preloadGameAudioUrls(urls.filter(isSoundAssetUrl));

export const noMedia: GameMedia = { bundles: [], urls: [], preload: async () => {} };
