import { useLocation } from 'react-router';
import { AppHeader } from '#cosmetics/AppHeader.tsx';
import { CastleView } from '#cosmetics/CastleView.tsx';
import { AppBackground } from '#ui/frame/AppBackground.tsx';
import { BackgroundPortal } from '#ui/frame/BackgroundPortal.tsx';
import { BottomNav } from '#ui/frame/BottomNav.tsx';

export function FrameScene() {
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
