import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';

/** A list of conversations, loaded at once and on request. The last rows stay while it loads, and when that fails. */
export function useChatList<Row>(
  load: (token: string) => Promise<Row[]>,
  token: string,
  fallbackError: string,
) {
  const [rows, setRows] = useState<Row[]>([]);
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string | null>(null);

  const reload = useCallback(async () => {
    setLoading(true);
    setError(null);
    try {
      setRows(await load(token));
    } catch (failure) {
      setError(messageOf(failure, fallbackError));
    }
    setLoading(false);
  }, [load, token, fallbackError]);
  const loadAtOnce = useEffectEvent(() => void reload());
  // biome-ignore lint/correctness/useExhaustiveDependencies: another session has another list.
  useEffect(loadAtOnce, [token]);

  return { rows, setRows, isLoading, error, reload };
}
