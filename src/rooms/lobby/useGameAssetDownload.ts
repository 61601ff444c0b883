import { useEffect, useState } from 'react';
import { hasGameAssets, preloadGameAssets } from '#runtime/board/gameAssets.ts';

export interface GameAssetDownload {
  /** Per cent. */
  progress: number;
  isReady: boolean;
  needsDownload: boolean;
}

/** Fetches what a game needs before anybody may start it. Without a slug there is nothing to fetch. */
export function useGameAssetDownload(gameSlug: string | undefined): GameAssetDownload {
  const needsDownload = gameSlug !== undefined && hasGameAssets(gameSlug);
  const [download, setDownload] = useState({ gameSlug, progress: 0, isReady: false });

  useEffect(() => {
    if (!gameSlug || !hasGameAssets(gameSlug)) return;
    let isCurrent = true;
    const report = (progress: number, isReady: boolean) => {
      if (isCurrent) setDownload({ gameSlug, progress: Math.round(progress), isReady });
    };
    preloadGameAssets(gameSlug, (progress) => report(progress, false))
      .then(() => report(100, true))
      .catch((error) => console.warn('[NuVaro][lobby] game media did not load', error));
    return () => {
      isCurrent = false;
    };
  }, [gameSlug]);

  if (!needsDownload) return { progress: 100, isReady: true, needsDownload };
  const isCurrent = download.gameSlug === gameSlug;
  return {
    progress: isCurrent ? download.progress : 0,
    isReady: isCurrent && download.isReady,
    needsDownload,
  };
}
