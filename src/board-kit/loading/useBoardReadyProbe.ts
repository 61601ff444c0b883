import { useEffect, useState } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { createReadyProbe } from './readyProbe.ts';

/** Returns the function that a board calls for every rendered frame, with that frame's quality. */
export function useBoardReadyProbe(watchesVisibility = true): (quality: GraphicsQuality) => void {
  const [{ report, reset }] = useState(createReadyProbe);

  useEffect(() => {
    if (!watchesVisibility) return;
    // Browsers render no frames in a hidden page, so the measurement starts again.
    document.addEventListener('visibilitychange', reset);
    return () => document.removeEventListener('visibilitychange', reset);
  }, [watchesVisibility, reset]);

  return report;
}
