/*
 * Picks the `main` element for a page by its place. The tests run from full-screen places to
 * ordinary ones and the first match wins, so their order matters when more than one flag is set.
 */
import type { CSSProperties, ReactNode } from 'react';
import type { PagePlace } from './pagePlace.ts';

interface PageFrameProps {
  place: PagePlace;
  /** CSS length reserved for the header. */
  headerOffset: string;
  children: ReactNode;
}

const navigationOffset = 'calc(var(--app-navigation-height) + var(--app-pwa-bottom-inset))';

/** Gives a page its padding for header and navigation bar. */
export function PageFrame({ place, headerOffset, children }: PageFrameProps) {
  if (place.isRoom || place.isGame) {
    return <main className="fixed inset-0 overflow-clip">{children}</main>;
  }
  if (place.isDirectChat) return <main className="fixed inset-0">{children}</main>;
  if (place.isBotFlow) {
    return <main className="fixed inset-x-0 top-0 bottom-(--app-pwa-bottom-inset)">{children}</main>;
  }
  // Pins the box between header and navigation bar, so its content has to scroll inside it.
  const between: CSSProperties = { top: headerOffset, bottom: navigationOffset };
  if (place.isPager) {
    return (
      <main style={between} className="fixed inset-x-0 overflow-clip">
        {children}
      </main>
    );
  }
  if (place.isPanel || place.isRoomsList) {
    return (
      <main
        style={between}
        className={`fixed inset-x-0 mx-auto flex flex-col overflow-clip ${place.isPanel ? 'max-w-[72rem]' : ''}`}
      >
        {children}
      </main>
    );
  }
  // Here the offsets are padding, so `main` itself scrolls and its content can pass beneath the
  // bars. The extra 12px keep the end of the page clear of the navigation.
  return (
    <main
      style={{ paddingTop: headerOffset, paddingBottom: `calc(${navigationOffset} + 12px)` }}
      className="mx-auto min-h-0 w-full max-w-[72rem] flex-1 overflow-y-auto overscroll-contain"
    >
      {children}
    </main>
  );
}
