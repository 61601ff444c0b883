/*
 * Runs the start in phases: `preloading` fetches the media, `ready` waits until the session is no
 * longer `idle`, `done` takes the splash screen away, and `failed` stands until `retry`. Restoring
 * the session runs beside the download, and the last effect brings the two together.
 */
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { preloadBackgroundMusic } from '#core/audio/backgroundMusic.ts';
import { preloadImages } from '#core/preloadMedia.ts';
import { isSessionUndecided } from '#core/session/sessionState.ts';
import { sessionStore } from '#core/session/store.ts';
import { decodeGroupImages, type PreloadProgress } from '#media/assetManager.ts';
import { isDevHost } from '#media/platform.ts';
import { preloadClickSound } from '#ui/buttons/clickSound.ts';
import { dialogFrameImages } from '#ui/dialogs/frameLook.ts';
import { noteEndOfStart } from '#ui/onDemand.tsx';
import { prepareUiSprites } from '#ui/pictures/spriteSheet.ts';
import { downloadCore } from './coreDownload.ts';
import { hideSplash, isSplashShown, preloadSplashBackground, waitForMinimumSplash } from './splash.ts';
import { restartProgress, showProgress, startUpProgress } from './startUpProgress.ts';

/**
 * Limits the time without progress, not the whole download, as each report starts it anew.
 */
const splashStallTimeoutMs = 25_000;

type Phase = 'preloading' | 'ready' | 'failed' | 'done';

interface StartUp {
  phase: Phase;
  retry: () => void;
}

/** On a local page the pictures come from the same server, so it can start without the media server. */
const allowsMissingMedia = isDevHost;

async function preloadCore(onProgress: PreloadProgress) {
  await Promise.all([preloadSplashBackground(), downloadCore(onProgress)]);
  await Promise.all([
    preloadImages(Object.values(dialogFrameImages)),
    prepareUiSprites(),
    preloadBackgroundMusic(),
    preloadClickSound(),
  ]);
}

/** Runs the app's start, from the splash screen to the first page. */
export function useStartUp(): StartUp {
  const status = useStore(sessionStore, (session) => session.status);
  const isSessionUnreadable = useStore(
    sessionStore,
    ({ status, error }) => status === 'idle' && error !== null,
  );
  // Without a splash screen on the page there is nothing to wait for.
  const [phase, setPhase] = useState<Phase>(() => (isSplashShown() ? 'preloading' : 'done'));
  const startedAt = useRef(Date.now());
  const progressAt = useRef(Date.now());

  useEffect(() => {
    if (sessionStore.getState().status === 'idle') sessionStore.getState().bootstrap();
  }, []);

  useEffect(() => {
    if (phase !== 'preloading') return;
    let isCurrent = true;
    // The first outcome counts. If the stall watch has given up, a download that finishes later
    // changes nothing.
    const settle = (next: Phase) => {
      if (isCurrent) setPhase(next);
      isCurrent = false;
    };
    const settleFailure = () => settle(allowsMissingMedia() ? 'ready' : 'failed');
    // A retry would otherwise inherit the old time and could count as stalled within a second.
    progressAt.current = Date.now();
    preloadCore((percent, bytes) => {
      if (!isCurrent) return;
      progressAt.current = Date.now();
      showProgress(percent, bytes);
    }).then(() => settle('ready'), settleFailure);
    const stallWatch = setInterval(() => {
      if (Date.now() - progressAt.current >= splashStallTimeoutMs) settleFailure();
    }, 1000);
    return () => {
      isCurrent = false;
      clearInterval(stallWatch);
    };
  }, [phase]);

  useEffect(() => {
    if (phase !== 'ready') return;
    // An unreadable session is still `idle`, so the next line also ends this run and the splash
    // screen stays.
    if (isSessionUnreadable) setPhase('failed');
    if (status === 'idle') return;
    let isCurrent = true;
    // Download reports reach 90 at most; the rest appears here, when media and session are both
    // there.
    startUpProgress.setState({ percent: 100 });
    // A start that took 200 ms waits another 400 ms. If the status changes meanwhile, the effect
    // runs again, but `startedAt` is kept, so the wait does not grow.
    waitForMinimumSplash(startedAt.current).then(() => {
      if (!isCurrent) return;
      setPhase('done');
      hideSplash();
      noteEndOfStart();
      // Decodes the remaining pictures; those of the first page are decoded by rendering them.
      void decodeGroupImages('core').catch(() => {});
    });
    return () => {
      isCurrent = false;
    };
  }, [phase, status, isSessionUnreadable]);

  // The new phase starts the download effect again, and `downloadCore` then begins a fresh
  // download, as the early one was already handed out. The session is restored again only if it is
  // still undecided.
  const retry = () => {
    startedAt.current = Date.now();
    restartProgress();
    setPhase('preloading');
    const session = sessionStore.getState();
    if (isSessionUndecided(session)) session.bootstrap();
  };

  return { phase, retry };
}
