/*
 * Loads a game's board code and media while the players wait in the lobby. The media effect writes
 * progress and failures to state, marked with the game they belong to. The returned values are
 * derived from that state and from whether the board is stuck.
 */
import { useEffect, useState } from 'react';
import { preloadBoard, useIsBoardStuck } from '#features/game/boardModules.ts';
import {
  decodeGameAssets,
  hasGameAssets,
  isGameLoaded,
  preloadGameAssets,
} from '#features/game/gameAssets.ts';
import { isStuck, loadPatiently } from '#media/patientLoad.ts';

export interface GameAssetDownload {
  /** 0 to 100. */
  progress: number;
  isReady: boolean;
  needsReload: boolean;
}

/** Downloads code and media that a game needs before a match. Without media the match does not wait for the code. */
export function useGameAssetDownload(gameSlug: string, isTool: boolean): GameAssetDownload {
  const needsMedia = !isTool && hasGameAssets(gameSlug) && !isGameLoaded(gameSlug);
  const [download, setDownload] = useState({ gameSlug, progress: 0, failures: 0 });
  const isBoardStuck = useIsBoardStuck(gameSlug);

  useEffect(() => preloadBoard(gameSlug), [gameSlug]);
  useEffect(() => {
    if (!needsMedia) {
      // What the last room had decoded was freed with it.
      if (!isTool) decodeGameAssets(gameSlug).catch(() => {});
      return;
    }
    let isCurrent = true;
    // Kept outside the state so that progress reports of the next attempt carry the count on
    // instead of resetting it.
    let failures = 0;
    const load = () =>
      preloadGameAssets(gameSlug, (progress) => {
        if (isCurrent) setDownload({ gameSlug, progress: Math.round(progress), failures });
      });
    // Starts the progress at 0 again after a failed attempt. The result turns false once the
    // effect was cleaned up, so an old game's loading can end.
    const goesOn = (count: number, error: unknown) => {
      console.warn('[NuVaro][lobby] game media did not load', error);
      failures = count;
      if (isCurrent) setDownload({ gameSlug, progress: 0, failures });
      return isCurrent;
    };
    loadPatiently(load, goesOn).catch(() => {});
    return () => {
      isCurrent = false;
    };
  }, [gameSlug, isTool, needsMedia]);

  // Right after a change of game the state still describes the previous one, so it counts as
  // empty.
  const { progress, failures } = download.gameSlug === gameSlug ? download : { progress: 0, failures: 0 };
  // The progress covers media only: a game without media shows 100 and is ready while its code
  // still loads, unless that is stuck.
  return {
    progress: needsMedia ? progress : 100,
    isReady: !needsMedia && !isBoardStuck,
    needsReload: isBoardStuck || (needsMedia && isStuck(failures)),
  };
}
