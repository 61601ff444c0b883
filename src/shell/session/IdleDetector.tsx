/*
 * Watches for user input while someone is signed in and pauses the app when none comes. A pause
 * opens the dialog, tells the parent, sets the shared pause flag and stops the socket; the fetch
 * wrapper reads that flag on each request. Resuming undoes all of this and then reloads the user.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { hasLongTask, isAppPaused, setAppPaused } from '#core/appPause.ts';
import { pauseSocket, resumeSocket } from '#core/channel.ts';
import type { SessionStatus } from '#core/session/sessionState.ts';
import { isNativeShell } from '#media/platform.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

const idleMs = 300_000;
const question = 'هنوز در بازی هستید؟';

interface IdleDetectorProps {
  status: SessionStatus;
  /** True where no input is expected, so that its absence does not count as idle. */
  suspend: boolean;
  refreshCurrentUser: () => Promise<void>;
  onOffline: (error: unknown) => void;
  onPausedChange: (isPaused: boolean) => void;
}

/** While the app is paused, requests are rejected as aborted instead of reaching the server. */
function installRequestGuard(): () => void {
  const sendRequest = window.fetch;
  const guarded: typeof fetch = (input, init) =>
    isAppPaused()
      ? Promise.reject(new DOMException('The operation was aborted.', 'AbortError'))
      : sendRequest.call(window, input, init);
  window.fetch = guarded;
  return () => {
    // Restores the old function only if no other code has replaced fetch since; otherwise that
    // replacement would be lost.
    if (window.fetch === guarded) window.fetch = sendRequest;
  };
}

/** Pauses all requests after five minutes without user input. */
export function IdleDetector({
  status,
  suspend,
  refreshCurrentUser,
  onOffline,
  onPausedChange,
}: IdleDetectorProps) {
  const [isOpen, setIsOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isSignedIn = status === 'authenticated';

  const changePause = (isPaused: boolean) => {
    setIsOpen(isPaused);
    onPausedChange(isPaused);
    setAppPaused(isPaused);
    if (isPaused) pauseSocket();
    else resumeSocket();
  };
  // Lets the effects call the latest callbacks from the props without listing them as
  // dependencies, which would restart the idle timer on renders that pass new functions.
  const setPaused = useEffectEvent(changePause);

  useEffect(installRequestGuard, []);

  useEffect(() => {
    // With the dialog open no listeners exist, so moving the mouse neither ends the pause nor
    // starts a timer. Closing it runs this effect again and starts a full period.
    if (!isSignedIn || suspend || isOpen || isNativeShell()) return;
    const arm = () => {
      clearTimeout(timer.current);
      // A long task that is running when the time is up earns another full five minutes, after
      // which it is checked again.
      timer.current = setTimeout(() => (hasLongTask() ? arm() : setPaused(true)), idleMs);
    };
    // Coming back to the tab counts as input; hiding it leaves the running timer as it is.
    const armWhenVisible = () => {
      if (document.visibilityState === 'visible') arm();
    };
    const end = new AbortController();
    const options = { signal: end.signal, passive: true };
    const signs = ['mousemove', 'mousedown', 'keydown', 'touchstart', 'pointerdown', 'scroll', 'wheel'];
    for (const sign of signs) window.addEventListener(sign, arm, options);
    document.addEventListener('visibilitychange', armWhenVisible, options);
    arm();
    return () => {
      // Removes all the listeners at once, since they share this signal.
      end.abort();
      clearTimeout(timer.current);
    };
  }, [isSignedIn, suspend, isOpen]);

  // Ends the pause when the component unmounts or the user signs out, as nothing else would.
  useEffect(() => {
    if (!isSignedIn) return;
    return () => {
      if (isAppPaused()) setPaused(false);
    };
  }, [isSignedIn]);

  const resume = async () => {
    // Has to come before the refresh: while the pause flag is set, the wrapper rejects every
    // fetch.
    changePause(false);
    if (!isSignedIn) return;
    try {
      await refreshCurrentUser();
    } catch (error) {
      onOffline(error);
    }
  };

  return (
    <AppDialog open={isOpen} onClose={resume} avatarType={3} title={question} closeOnBackdropClick={false}>
      <h2 className="mb-5 text-center text-2xl leading-10 font-black">{question}</h2>
      <Button3D text="تلاش مجدد" color="blue" width="100%" onClick={resume} />
    </AppDialog>
  );
}
