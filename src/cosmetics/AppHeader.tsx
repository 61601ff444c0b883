/*
 * Draws the top bar from the current route and two shared stores. The session store decides
 * between the player's avatar, XP and gems and a login link. The cleared-UI store marks the bar as
 * away and makes it inert, so it takes no clicks or focus while it stays mounted.
 */
import { Link, useLocation } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { isFocusPath } from '#ui/frame/framePaths.ts';
import { GemCounter } from '#ui/frame/GemCounter.tsx';
import { uiClearedStore } from '#ui/frame/uiClearedStore.ts';
import { XpBar } from '#ui/frame/XpBar.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { UserAvatar } from './UserAvatar.tsx';

export function AppHeader({ onProfileClick }: { onProfileClick: () => void }) {
  const { pathname } = useLocation();
  const user = useStore(sessionStore, (state) => state.user);
  const isSignedIn = useStore(sessionStore, (state) => state.status === 'authenticated');
  const uiCleared = useStore(uiClearedStore, (state) => state.uiCleared);
  // Stays below the hooks: React needs the same hooks on each render, also when a focus path hides
  // the header.
  if (isFocusPath(pathname)) return null;

  return (
    <header className={joinClasses('app-header', uiCleared && 'is-away')} inert={uiCleared}>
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
    </header>
  );
}
