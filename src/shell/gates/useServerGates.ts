/*
 * Fetches the server settings on mount, every minute and on each release event, and turns them
 * into the gates that the shell shows. New gates then drive a second effect that tidies or clears
 * the media caches. Dismissing a soft update changes the same state and stores the version, which
 * later polls pass to the gate calculation.
 */
import { useEffect, useRef, useState } from 'react';
import { getSettings } from '#core/rest/users.ts';
import { clearMediaCaches, purgeOldMediaCaches } from '#media/assetManager.ts';
import {
  appReleaseUpdatedKey,
  getDismissedUpdateVersion,
  isDevHost,
  setDismissedUpdateVersion,
} from '#media/platform.ts';
import { openGates, readServerGates, type ServerGates } from './serverGates.ts';

const pollMs = 60_000;

/** Polls the public server settings. A failed request changes nothing. */
export function useServerGates(): ServerGates & { dismissUpdate: () => void } {
  const [gates, setGates] = useState(openGates);
  const hasClearedMedia = useRef(false);

  useEffect(() => {
    let latestRound = 0;
    const poll = async () => {
      const round = ++latestRound;
      const settings = await getSettings().catch(() => null);
      // Only the newest round may set the gates: if round 1 answers after round 2 has started, its
      // settings are dropped.
      if (!settings || round !== latestRound) return;
      setGates(readServerGates(settings, getDismissedUpdateVersion()));
    };
    poll();
    const timer = setInterval(poll, pollMs);
    window.addEventListener(appReleaseUpdatedKey, poll);
    return () => {
      // No round has the number -1, so an answer arriving after unmounting is ignored.
      latestRound = -1;
      clearInterval(timer);
      window.removeEventListener(appReleaseUpdatedKey, poll);
    };
  }, []);

  useEffect(() => {
    // Still the initial object, so no settings have arrived to decide by.
    if (gates === openGates) return;
    if (!gates.isOutdated || gates.isUpdateSoft || isDevHost()) void purgeOldMediaCaches();
    else if (!hasClearedMedia.current) {
      hasClearedMedia.current = true;
      void clearMediaCaches();
    }
  }, [gates]);

  const dismissUpdate = () => {
    if (!gates.isUpdateSoft) return;
    const version = gates.serverVersion.trim();
    if (version) setDismissedUpdateVersion(version);
    setGates({ ...gates, isUpdateShown: false });
  };
  return { ...gates, dismissUpdate };
}
