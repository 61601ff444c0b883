/*
 * Gives a component the object URL of a bundled picture, loading its bytes first if there is no
 * URL yet.
 */
import { useEffect, useState } from 'react';
import { fetchMediaBytes, getExistingObjectUrl, getObjectUrl } from '#media/assetManager.ts';
import { loadPatiently } from '#media/patientLoad.ts';

/** URL of a game's picture for elements and styles; null until its bundle has loaded. */
export function useAssetArtworkUrl(assetKey: string): string | null {
  const [found, setFound] = useState({ assetKey, url: getExistingObjectUrl(assetKey) });

  useEffect(() => {
    let isCurrent = true;
    const find = async () => {
      if (!getObjectUrl(assetKey)) await fetchMediaBytes(assetKey);
      if (isCurrent) setFound({ assetKey, url: getObjectUrl(assetKey) });
    };
    // Only the first failure is logged, and a final rejection is swallowed, leaving the result
    // null.
    loadPatiently(find, (failures, error) => {
      if (failures === 1) console.warn('Could not load bundled artwork', assetKey, error);
      return isCurrent;
    }).catch(() => {});
    return () => {
      isCurrent = false;
    };
  }, [assetKey]);

  // After a key change the state still holds the previous picture until the new one is found, so
  // its key is compared.
  return getExistingObjectUrl(assetKey) ?? (found.assetKey === assetKey ? found.url : null);
}
