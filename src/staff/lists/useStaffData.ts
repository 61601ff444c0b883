import { type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query';
import { messageOf } from '#core/messages/messageOf.ts';
import { readSessionToken } from '#core/session/store.ts';

/** Options of a query that runs at each opening, and then only when staff ask for it. */
export const askedOnce = {
  gcTime: 0,
  retry: false,
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
  // Without a network it fails like any other request instead of waiting in silence.
  networkMode: 'always',
} as const;

interface StaffDataOptions<Data> {
  queryKey: QueryKey;
  /** The signal fires when the page is left. */
  load: (token: string, signal: AbortSignal) => Promise<Data>;
  /** Shown when a failure has no message. */
  fallbackError: string;
  /** While false nothing is loaded; turning it on loads anew. */
  isCurrent?: boolean;
}

/** What a page loads once. The last data stay while it loads again, and when that fails. */
export function useStaffData<Data>(options: StaffDataOptions<Data>) {
  const { queryKey, load, fallbackError, isCurrent = true } = options;
  const cache = useQueryClient();
  const { data, error, isFetching, refetch } = useQuery({
    ...askedOnce,
    queryKey,
    queryFn: ({ signal }) => load(readSessionToken(), signal),
    enabled: isCurrent,
  });
  return {
    data,
    isLoading: isFetching,
    error: error && !isFetching ? messageOf(error, fallbackError) : null,
    reload: async () => {
      await refetch();
    },
    /** Puts in what a change has answered. */
    setData: (change: (held: Data | undefined) => Data | undefined) =>
      cache.setQueryData<Data>(queryKey, change),
  };
}
