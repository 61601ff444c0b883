import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { dismissTopModal, hasOpenModal } from '#ui/dialogs/modalStack.ts';

declare global {
  interface Window {
    /** Called by the Android wrapper; when it returns false, the wrapper handles the button. */
    __nuvaroBackHandler?: () => boolean;
    __nuvaroShowExitDialog?: () => true;
    __nuvaroOpenDirectChat?: (friendId: UserId) => void;
    /** Set by the match page while it is mounted. */
    __nuvaroGameBackHandler?: () => boolean;
  }
}

const topPaths = ['/games', '/shop', '/chat', '/panel', '/observer-panel', '/notifications', '/profile'];

interface BackButtonOptions {
  isExitOpen: boolean;
  setExitOpen: (isOpen: boolean) => void;
  /** During a forced update no dialog is rendered, so the wrapper has to close the app itself. */
  isLocked: boolean;
}

export function useBackButton({ isExitOpen, setExitOpen, isLocked }: BackButtonOptions) {
  const { pathname } = useLocation();
  const navigate = useNavigate();

  const goBack = useEffectEvent((): boolean => {
    if (isLocked) return false;
    if (isExitOpen) {
      setExitOpen(false);
      return true;
    }
    if (window.__nuvaroGameBackHandler?.() || dismissTopModal()) return true;
    if (pathname === '/games/list') {
      navigate('/games', { replace: true });
      return true;
    }
    if (pathname === '/panel/bot-flow') {
      // The wrapper would go back or close the app itself, without a question about unsaved changes.
      navigate(getStaffHomePath(sessionStore.getState().user?.role), { replace: true });
      return true;
    }
    // The wrapper would leave the page behind a dialog that cannot be closed now, such as a match during a payment.
    if (!topPaths.includes(pathname) && !hasOpenModal()) return false;
    setExitOpen(true);
    return true;
  });
  const showExit = useEffectEvent(() => setExitOpen(true));
  const openChat = useEffectEvent((friendId: UserId) => {
    if (friendId) navigate(`/chat/${encodeURIComponent(friendId)}`);
  });

  useEffect(() => {
    window.__nuvaroBackHandler = () => goBack();
    window.__nuvaroShowExitDialog = () => {
      showExit();
      return true;
    };
    window.__nuvaroOpenDirectChat = (friendId) => openChat(friendId);
    return () => {
      delete window.__nuvaroBackHandler;
      delete window.__nuvaroShowExitDialog;
      delete window.__nuvaroOpenDirectChat;
    };
  }, []);
}
