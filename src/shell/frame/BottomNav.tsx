/*
 * Bottom tab bar, hidden on focus paths. The user's role decides through navigationTabs which tabs
 * there are, and the chat tab also carries the count from useChatBadge while it is above zero.
 */
import { useLocation, useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { useChatBadge } from '#people/chats/useChatBadge.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { isFocusPath } from '#ui/frame/framePaths.ts';
import { uiClearedStore } from '#ui/frame/uiClearedStore.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import { PresetText } from '#ui/text/PresetText.tsx';
import { navigationTabs } from './navigationTabs.ts';

export function BottomNav() {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  // Undefined when there is no user, which yields the plain player tabs.
  const role = useStore(sessionStore, (state) => state.user?.role);
  const uiCleared = useStore(uiClearedStore, (state) => state.uiCleared);
  const chatBadge = useChatBadge();
  // Comes after all hooks, since React needs the same hooks on every render even when the path
  // changes to one without the bar.
  if (isFocusPath(pathname)) return null;

  // A tab is marked as current only on an exact match of the path, so a page below /chat doesn't
  // mark the chat tab. The bar stays mounted but inert while the interface is cleared.
  return (
    <nav
      dir="ltr"
      style={{ zIndex: layerIndex('frame') }}
      className={joinClasses('bottom-nav', uiCleared && 'is-away')}
      inert={uiCleared}
    >
      {navigationTabs(role).map(({ key, label, sprite, path }) => (
        <button
          key={key}
          type="button"
          title={label}
          aria-current={pathname === path ? 'page' : undefined}
          className="nav-tab"
          onClick={() => {
            // Played from the click handler itself, before navigation can unmount the bar.
            playClickSound();
            navigate(path);
          }}
        >
          <span className="nav-glow" />
          {sprite && (
            <span className="nav-icon">
              <SpriteIcon name={sprite} size={72} />
            </span>
          )}
          <PresetText
            preset="outlinedWhite"
            className={joinClasses('nav-label', sprite ? 'text-[10px]' : 'text-base')}
          >
            {label}
          </PresetText>
          {key === 'chat' && chatBadge > 0 && (
            <PresetText preset="levelBadge" className="nav-badge" style={{ fontSize: 11 }}>
              {chatBadge}
            </PresetText>
          )}
        </button>
      ))}
    </nav>
  );
}
