import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';

/** Distance from the top, in pixels, at which older messages are loaded. */
const loadOlderThreshold = 80;
const settleMs = 150;

interface LoadOlderOptions {
  /** Which conversation is shown; null for none. */
  resetKey: string | null;
  hasMore: boolean;
  isLoadingOlder: boolean;
  itemCount: number;
  onLoadOlder: () => void;
}

interface ScrollState {
  hasSettled: boolean;
  /** Scrolling up may load older messages. */
  isArmed: boolean;
  lastTop: number;
  /** Where the user was before older messages are added at the top; null when nothing has to be restored. */
  snapshot: { height: number; top: number } | null;
}

const initialState: ScrollState = { hasSettled: false, isArmed: false, lastTop: 0, snapshot: null };

/** Opens a conversation at its end, loads older messages on scrolling up, and then keeps the place. */
export function useLoadOlderOnScroll(options: LoadOlderOptions) {
  const { resetKey, itemCount } = options;
  const containerRef = useRef<HTMLDivElement>(null);
  const state = useRef(initialState);
  /** Between the call and the next render, which a burst of scroll events precedes. */
  const hasAsked = useRef(false);
  useLayoutEffect(() => {
    hasAsked.current = false;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: another conversation starts anew.
  useLayoutEffect(() => {
    state.current = { ...initialState };
  }, [resetKey]);

  /** To be called right before older messages are added at the top. */
  const captureScroll = useCallback(() => {
    const list = containerRef.current;
    state.current.snapshot = { height: list?.scrollHeight ?? 0, top: list?.scrollTop ?? 0 };
    state.current.isArmed = false;
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another conversation scrolls to its own end.
  useLayoutEffect(() => {
    const list = containerRef.current;
    const held = state.current;
    if (!list) return;
    const scrollTo = (top: number) => {
      list.scrollTop = top;
      held.lastTop = list.scrollTop;
    };
    if (held.snapshot) {
      const { height, top } = held.snapshot;
      const frame = requestAnimationFrame(() => {
        scrollTo(Math.max(loadOlderThreshold + 1, list.scrollHeight - height + top));
        held.snapshot = null;
        held.isArmed = true;
      });
      return () => cancelAnimationFrame(frame);
    }
    if (itemCount === 0 || held.hasSettled) return;
    held.isArmed = false;
    const scrollToEnd = () => scrollTo(list.scrollHeight);
    scrollToEnd();
    const frame = requestAnimationFrame(scrollToEnd);
    const timer = setTimeout(() => {
      scrollToEnd();
      held.hasSettled = true;
      held.isArmed = true;
    }, settleMs);
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [resetKey, itemCount]);

  const handleScroll = useEffectEvent((list: HTMLElement) => {
    const held = state.current;
    const top = list.scrollTop;
    const isUpward = top < held.lastTop - 1;
    held.lastTop = top;
    if (!isUpward || !held.isArmed || held.snapshot || hasAsked.current) return;
    if (!options.hasMore || options.isLoadingOlder || options.itemCount === 0) return;
    if (top > loadOlderThreshold || list.scrollHeight - list.clientHeight <= loadOlderThreshold) return;
    hasAsked.current = true;
    options.onLoadOlder();
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list element exists only with messages.
  useEffect(() => {
    const list = containerRef.current;
    if (!list) return;
    state.current.lastTop = list.scrollTop;
    const listener = () => handleScroll(list);
    list.addEventListener('scroll', listener, { passive: true });
    return () => list.removeEventListener('scroll', listener);
  }, [resetKey, itemCount]);

  return { containerRef, captureScroll };
}
