import { useEffect, useState } from 'react';
import { hasGameAssets, isGameLoaded, preloadGameAssets } from '#features/game/gameAssets.ts';

export interface GameAssetDownload {
  /** 0 to 100. */
  progress: number;
  isReady: boolean;
}

/** Downloads the media that a game needs before a match. Does nothing without a slug. */
export function useGameAssetDownload(gameSlug = ''): GameAssetDownload {
  const isReady = !hasGameAssets(gameSlug) || isGameLoaded(gameSlug);
  const [download, setDownload] = useState({ gameSlug, progress: 0 });

  useEffect(() => {
    if (isReady) return;
    let isCurrent = true;
    preloadGameAssets(gameSlug, (progress) => {
      if (isCurrent) setDownload({ gameSlug, progress: Math.round(progress) });
    }).catch((error) => console.warn('[NuVaro][lobby] game media did not load', error));
    return () => {
      isCurrent = false;
    };
  }, [gameSlug, isReady]);

  if (isReady) return { progress: 100, isReady };
  return { progress: download.gameSlug === gameSlug ? download.progress : 0, isReady };
}
