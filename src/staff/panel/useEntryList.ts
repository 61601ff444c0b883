/*
 * Loads rows when a tab becomes current or the token changes, and hands them out with their
 * loading and error state. The setters are returned too, so the caller can change the rows or the
 * error without a new request.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';

interface EntryListOptions<Row> {
  load: (token: string) => Promise<Row[]>;
  token: string;
  isCurrent: boolean;
  fallbackError: string;
}

/** A list that is loaded each time its tab is entered; until then, and after a failure, its last rows stay. */
export function useEntryList<Row>(options: EntryListOptions<Row>) {
  const { token, isCurrent } = options;
  const [rows, setRows] = useState<Row[]>([]);
  const [isLoading, setLoading] = useState(isCurrent);
  const [error, setError] = useState<string | null>(null);
  const load = useEffectEvent(options.load);
  const showFailure = useEffectEvent((failure: unknown) =>
    setError(messageOf(failure, options.fallbackError)),
  );

  useEffect(() => {
    if (!isCurrent) return;
    // Belongs to this run of the effect alone. After the tab is left or the token changes, a late
    // answer of the old request finds it false and cannot overwrite newer rows.
    let isOpen = true;
    setLoading(true);
    setError(null);
    load(token)
      .then((loaded) => isOpen && setRows(loaded))
      .catch((failure) => isOpen && showFailure(failure))
      .finally(() => isOpen && setLoading(false));
    return () => {
      isOpen = false;
    };
  }, [isCurrent, token]);

  return { rows, setRows, isLoading, error, setError };
}
