import { createStore } from 'zustand/vanilla';
import type { ItemEffect } from '#rules/records/shop.ts';

interface ItemEffectQueue {
  /** The item that is being revealed; null only when nothing waits. */
  current: ItemEffect | null;
  queue: ItemEffect[];
  enqueue: (items: ItemEffect | readonly ItemEffect[]) => void;
  advance: () => void;
  reset: () => void;
}

/** New items of the player that wait for their reveal. */
export const itemEffectQueueStore = createStore<ItemEffectQueue>((set) => ({
  current: null,
  queue: [],
  enqueue: (items) =>
    set(({ current, queue }) => {
      const known = new Set([current, ...queue].map((item) => item?.id));
      const fresh = [items].flat().filter(({ id }) => {
        const isNew = id !== '' && !known.has(id);
        known.add(id);
        return isNew;
      });
      const [next = null, ...rest] = current ? [current, ...queue, ...fresh] : fresh;
      return fresh.length > 0 ? { current: next, queue: rest } : {};
    }),
  advance: () => set(({ queue: [next = null, ...rest] }) => ({ current: next, queue: rest })),
  reset: () => set({ current: null, queue: [] }),
}));
