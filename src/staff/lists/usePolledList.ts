import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import type { EtagList } from '#core/rest/listVersion.ts';
import { readSessionToken } from '#core/session/store.ts';

const staffListPollMs = 5000;

interface PolledListOptions<Row> {
  /** `etag` is the version of the rows on screen; null asks for the whole list. */
  load: (token: string, etag: string | null) => Promise<EtagList<Row>>;
  /** The list is on screen and the viewer may see it. */
  isActive: boolean;
  /** Shown when a failure has no message. */
  fallbackError: string;
  /** Rows of an earlier visit are removed when the first load fails. */
  emptiesOnFailure?: boolean;
}

/** A list that is loaded when it comes on screen, and then asked for changes every five seconds. */
export function usePolledList<Row>(options: PolledListOptions<Row>) {
  const { isActive } = options;
  const [rows, setRows] = useState<Row[]>([]);
  const [isLoading, setLoading] = useState(isActive);
  const [error, setError] = useState<string | null>(null);
  const etag = useRef<string | null>(null);
  const load = useEffectEvent(options.load);
  const showFailure = useEffectEvent((failure: unknown) => {
    setError(messageOf(failure, options.fallbackError));
    if (!options.emptiesOnFailure) return;
    setRows([]);
    // Otherwise an unchanged list would stay empty.
    etag.current = null;
  });

  // Before the browser paints, or the list would be reported empty for a moment.
  useLayoutEffect(() => {
    if (!isActive) {
      setLoading(false);
      return;
    }
    let isOpen = true;
    const ask = async (version: string | null) => {
      const answer = await load(readSessionToken(), version);
      if (!isOpen) return;
      if (answer.etag) etag.current = answer.etag;
      if (!answer.notModified) setRows(answer.items);
    };
    setLoading(true);
    setError(null);
    ask(null)
      .catch((failure) => isOpen && showFailure(failure))
      .finally(() => isOpen && setLoading(false));
    // A failed poll is followed by the next one.
    const timer = setInterval(() => ask(etag.current).catch(() => {}), staffListPollMs);
    return () => {
      isOpen = false;
      clearInterval(timer);
    };
  }, [isActive]);

  return { rows, setRows, isLoading, error, setError };
}
