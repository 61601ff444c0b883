import { useEffect, useState } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { createReadyProbe } from './readyProbe.ts';

/** Gives the function that a board calls for every drawn frame, with the quality it was drawn at. */
export function useBoardReadyProbe(watchesVisibility = true): (quality: GraphicsQuality) => void {
  const [{ report, reset }] = useState(createReadyProbe);

  useEffect(() => {
    if (!watchesVisibility) return;
    // A hidden page draws no frames: a measurement must not span that time.
    document.addEventListener('visibilitychange', reset);
    return () => document.removeEventListener('visibilitychange', reset);
  }, [watchesVisibility, reset]);

  return report;
}
