/*
 * Stacks the background picture, a dimming layer, vignettes and the page. The path decides which
 * layers show, while the pan direction and `uiCleared` move and zoom the picture. An element on
 * the picture is handed down through context, so that pages can render into the background with
 * `BackgroundPortal`.
 */
import { type ReactNode, useState } from 'react';
import { useStore } from 'zustand';
import { joinClasses } from '../joinClasses.ts';
import { appBackgroundImageUrl } from '../pictures/pictures.ts';
import { AssetBackdropImage } from './AssetBackdropImage.tsx';
import { BackgroundPortalHostContext } from './BackgroundPortal.tsx';
import { isBackgroundDimmed, showsBackgroundPicture } from './framePaths.ts';
import { uiClearedStore } from './uiClearedStore.ts';

interface AppBackgroundProps {
  pathname: string;
  /** 1 moves the picture to the right, -1 to the left. */
  backgroundPanDirection?: -1 | 0 | 1;
  /** Stops all endless animations of the page. */
  isPaused?: boolean;
  children: ReactNode;
}

/** The background picture of all pages, with the page on top. */
export function AppBackground({
  pathname,
  backgroundPanDirection = 0,
  isPaused = false,
  children,
}: AppBackgroundProps) {
  const uiCleared = useStore(uiClearedStore, (state) => state.uiCleared);
  // State instead of a ref: once the element is mounted, the context value changes and waiting
  // portals render.
  const [portalHost, setPortalHost] = useState<HTMLElement | null>(null);
  // An exact match, so "/games/list" is not home. Elsewhere the things on the picture are inert
  // and at rest.
  const isHome = pathname === '/games';
  // Without a picture the layer is made invisible but stays mounted, so the portal host and what
  // is rendered into it survive a change of page.
  const showsPicture = showsBackgroundPicture(pathname);

  // A pan direction of -1 gives `translateX(-100%)`, one full strip width to the left. On the home
  // page the content layer passes taps through, and its children inherit that, so controls there
  // must turn pointer events back on.
  return (
    <div className={joinClasses('app-background', isPaused && 'is-at-rest')}>
      <div className={joinClasses('background-picture', !showsPicture && 'invisible')}>
        <div
          className="background-strip"
          style={{ transform: `translateX(${backgroundPanDirection * 100}%)` }}
        >
          <div className={joinClasses('background-zoom', uiCleared && 'is-near')}>
            <div className="background-square">
              <AssetBackdropImage assetKey={appBackgroundImageUrl} />
              <div
                ref={setPortalHost}
                className={joinClasses(
                  'background-things',
                  backgroundPanDirection !== 0 && 'is-hidden',
                  !isHome && 'is-at-rest',
                )}
                inert={!isHome}
              />
            </div>
          </div>
        </div>
      </div>
      <div className={joinClasses('background-dim', isBackgroundDimmed(pathname) && 'is-shown')} />
      <div className={joinClasses('background-vignettes', showsPicture && !isHome && 'is-shown')} />
      <div
        className={joinClasses(
          'relative z-10 flex min-h-0 flex-1 flex-col',
          // Lets taps on the home page's empty areas reach the castle in the background.
          isHome && 'pointer-events-none',
        )}
      >
        <BackgroundPortalHostContext value={portalHost}>{children}</BackgroundPortalHostContext>
      </div>
    </div>
  );
}
