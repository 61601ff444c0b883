import { preloadGameAudioUrls } from '#core/audio/gameAudio.ts';
import { preloadMediaUrls } from '#core/preloadMedia.ts';
import { gameMediaFiles } from '#runtime/media/gameMediaFiles.generated.ts';
import { gameMediaUrl, isGameMediaSource } from '#runtime/media/gameMediaUrl.ts';
import { isSoundAssetUrl } from '#runtime/media/soundSource.ts';
import { defaultSkinModelUrl } from '#runtime/rig/skinModels.ts';

/** What a game draws and plays. */
export interface GameMedia {
  /** The bundles that hold it. */
  bundles: readonly string[];
  /** Asset keys. */
  urls: readonly string[];
  /** Brings it into memory once the bundles are there. */
  preload(urls: readonly string[]): Promise<unknown>;
}

export const boardGameBackdropUrl = gameMediaUrl('src/features/game/board-game/download/forest-board.jpg');

/** The media in the `download` folder of a game. */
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

/** A board in the forest that the board games share. */
export const boardGameMedia = (folder: string): GameMedia => ({
  bundles: [bundleOf(folder), 'game:board_game'],
  urls: [...listFolder(folder), boardGameBackdropUrl],
  preload: preloadMediaUrls,
});

/** Players are the shared character; `folders` hold the rest. */
export const characterGameMedia = (...folders: string[]): GameMedia => ({
  bundles: ['game:shared_character', ...folders.map(bundleOf)],
  urls: [defaultSkinModelUrl, ...folders.flatMap(listFolder)],
  preload: preloadMediaUrls,
});

/** For boards that fetch their pictures and models themselves. */
export const preloadSoundsOf = (urls: readonly string[]) =>
  preloadGameAudioUrls(urls.filter(isSoundAssetUrl));

export const noMedia: GameMedia = { bundles: [], urls: [], preload: async () => {} };
