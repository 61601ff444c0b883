/*
 * Draws the start's progress bar, and the downloaded amount once the total is known, through a
 * portal into the splash screen's own element. The numbers come from `startUpProgress`, so an
 * update renders this small component without involving its parent.
 */
import { useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from 'zustand';
import { GlossProgressBar } from '#ui/panels/GlossProgressBar.tsx';
import { formatByteProgress } from '#ui/text/format.ts';
import { PresetText } from '#ui/text/PresetText.tsx';
import { getSplashProgressHost } from './splash.ts';
import { startUpProgress } from './startUpProgress.ts';

/** Replaces the progress bar that index.html shows before any script runs. */
export function SplashProgress() {
  const { percent, bytes } = useStore(startUpProgress);
  // Stays null on a page without that element, and then nothing is rendered.
  const [host, setHost] = useState<HTMLElement | null>(null);

  // A layout effect sets the host before the browser paints, so no frame appears between the
  // placeholder's removal and the new bar.
  useLayoutEffect(() => {
    const splashHost = getSplashProgressHost();
    document.getElementById('app-splash-progress-placeholder')?.remove();
    setHost(splashHost);
  }, []);

  if (!host) return null;
  return createPortal(
    <div className="flex flex-col gap-1 text-center">
      {bytes && bytes.totalBytes > 0 && (
        <PresetText
          preset="outlinedWhite"
          dir="rtl"
          className="text-[11px] tabular-nums"
          style={{ fontFamily: 'var(--font-sans)', fontWeight: 800 }}
        >
          {formatByteProgress(bytes.loadedBytes, bytes.totalBytes)}
        </PresetText>
      )}
      <GlossProgressBar value={percent} label={`${percent}%`} />
    </div>,
    host,
  );
}
