/*
 * Top bar with the user's avatar, level and gems, or a login link for guests, and below it the
 * media player while something is loaded. On focus paths the bar itself is left out and only the
 * player remains, drawn into the slot which the page has registered in nowPlayingSlotStore.
 */
import { createPortal } from 'react-dom';
import { Link, useLocation } from 'react-router';
import { useStore } from 'zustand';
import { chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { sessionStore } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { GemCounter } from '#shell/frame/GemCounter.tsx';
import { MediaPlayerBar } from '#shell/frame/MediaPlayerBar.tsx';
import { XpBar } from '#shell/frame/XpBar.tsx';
import { isFocusPath } from '#ui/frame/framePaths.ts';
import { nowPlayingSlotStore } from '#ui/frame/NowPlayingSlot.tsx';
import { uiClearedStore } from '#ui/frame/uiClearedStore.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';

export function AppHeader({ onProfileClick }: { onProfileClick: () => void }) {
  const { pathname } = useLocation();
  const user = useStore(sessionStore, (state) => state.user);
  const isSignedIn = useStore(sessionStore, (state) => state.status === 'authenticated');
  const uiCleared = useStore(uiClearedStore, (state) => state.uiCleared);
  // Reduced to a boolean so that the header doesn't render again each time the playback position
  // changes; MediaPlayerBar reads the details itself.
  const hasMedia = useStore(chatMediaPlayerStore, (state) => Boolean(state.url));
  const slot = useStore(nowPlayingSlotStore, (state) => state.slot);
  // Must stay below the hooks, which have to run in the same order on every path. Without media or
  // without a slot the result is falsy and nothing is drawn.
  if (isFocusPath(pathname)) return hasMedia && slot && createPortal(<MediaPlayerBar />, slot);

  // While the interface is cleared the header stays mounted, and inert keeps its links and buttons
  // out of reach of focus and clicks.
  return (
    <header
      style={{ zIndex: layerIndex('frame') }}
      className={joinClasses('app-header', uiCleared && 'is-away')}
      inert={uiCleared}
    >
      <div className="mx-auto flex h-16 max-w-[30rem] items-center justify-between gap-1.5 px-2.5">
        {isSignedIn ? (
          <>
            <UserAvatar avatarUrl={user?.avatarUrl} userId={user?.id} onClick={onProfileClick} />
            <XpBar xp={user?.xp} />
            <GemCounter value={user?.gem} />
          </>
        ) : (
          <Link to="/login" className="px-3 py-2 font-display text-lg text-white">
            Login
          </Link>
        )}
      </div>
      {hasMedia && <MediaPlayerBar className="mx-auto max-w-[30rem] border-t border-white/35" />}
    </header>
  );
}
