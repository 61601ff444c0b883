import { createStore } from 'zustand/vanilla';

/** The element of the mounted `NowPlayingSlot`. */
export const nowPlayingSlotStore = createStore<{ slot: HTMLElement | null }>()(() => ({ slot: null }));

function register(slot: HTMLElement | null) {
  if (!slot) return;
  nowPlayingSlotStore.setState({ slot });
  return () => nowPlayingSlotStore.setState((state) => (state.slot === slot ? { slot: null } : state));
}

/** Place of the now-playing bar on pages without a header. */
export function NowPlayingSlot({ className }: { className?: string }) {
  return <div ref={register} className={className} />;
}
