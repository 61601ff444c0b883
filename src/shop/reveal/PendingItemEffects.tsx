import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { getShopGameItemsPendingEffects, postShopGameItemEffectShown } from '#core/rest/shop.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { ItemRevealOverlay } from './ItemRevealOverlay.tsx';
import { itemEffectQueueStore } from './itemEffectQueueStore.ts';

/** Reveals new items one after the other: those bought in the shop, and those that wait on the server. */
export function PendingItemEffects() {
  const isSignedIn = useIsSignedIn();
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const { current, enqueue, advance, reset } = useStore(itemEffectQueueStore);
  /** Reports that the server may not have read yet. */
  const reports = useRef(Promise.resolve());
  /** Items revealed while the list was being requested: the answer may still contain them. */
  const shownMeanwhile = useRef(new Set<string>());

  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has items of his own
  useEffect(reset, [userId]);

  useQuery({
    queryKey: ['game-items', 'pending-effects', userId],
    queryFn: async () => {
      const token = readSessionToken();
      await reports.current;
      shownMeanwhile.current.clear();
      const items = await getShopGameItemsPendingEffects(token);
      if (sessionStore.getState().user?.id === userId) {
        enqueue(items.filter(({ id }) => !shownMeanwhile.current.has(id)));
      }
      return items;
    },
    enabled: isSignedIn && userId !== undefined,
    staleTime: 15_000,
    // The queue is emptied with this component, so it must be filled again with the next one.
    gcTime: 0,
  });

  if (!current) return null;
  const dismiss = () => {
    advance();
    shownMeanwhile.current.add(current.id);
    const token = readSessionToken();
    if (!token) return;
    // After a failure the server lists the item again, and it is revealed once more.
    const report = postShopGameItemEffectShown(token, current.id).catch(() => {});
    reports.current = Promise.all([reports.current, report]).then(() => {});
  };
  return <ItemRevealOverlay key={current.id} item={current} onDismiss={dismiss} />;
}
