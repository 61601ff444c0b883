/*
 * Shows the app's header, bottom navigation and background around an otherwise empty page, with a
 * castle placed into the background through a portal.
 */
import { useLocation } from 'react-router';
import { CastleView } from '#cosmetics/CastleView.tsx';
import { AppHeader } from '#shell/frame/AppHeader.tsx';
import { BottomNav } from '#shell/frame/BottomNav.tsx';
import { AppBackground } from '#ui/frame/AppBackground.tsx';
import { BackgroundPortal } from '#ui/frame/BackgroundPortal.tsx';

export function FrameScene() {
  // The route sets the background's pan direction: 1 for the shop, -1 for the chat and 0 for any
  // other path.
  const { pathname } = useLocation();
  return (
    <AppBackground
      pathname={pathname}
      backgroundPanDirection={pathname === '/shop' ? 1 : pathname === '/chat' ? -1 : 0}
    >
      <BackgroundPortal>
        <div className="absolute top-[33%] left-[34%] w-1/3">
          <CastleView level={4} xpMinerLevel={1} gemMinerLevel={1} hideBase canCollectGem canCollectXp />
        </div>
      </BackgroundPortal>
      <AppHeader onProfileClick={() => {}} />
      <BottomNav />
    </AppBackground>
  );
}
