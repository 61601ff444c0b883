import { useLayoutEffect, useRef } from 'react';
import type { ListScroll } from './listScroll.ts';

/** Refs for the scrolling element and for the messages in it, whose place `scroll` then keeps. */
export function useLoadOlderOnScroll<List extends HTMLElement>(
  scroll: ListScroll,
  messages: readonly { createdAt: string }[],
) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<List>(null);
  useLayoutEffect(() => {
    if (!box.current || !content.current) return;
    const element = box.current;
    const detach = scroll.attach(element);
    element.addEventListener('scroll', scroll.follow, { passive: true });
    const resizes = new ResizeObserver(scroll.resize);
    resizes.observe(element);
    resizes.observe(content.current);
    return () => {
      resizes.disconnect();
      element.removeEventListener('scroll', scroll.follow);
      detach();
    };
  }, [scroll]);
  const firstTime = messages[0] && Date.parse(messages[0].createdAt);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for every change of the messages.
  useLayoutEffect(() => scroll.keepPlace(firstTime), [scroll, firstTime, messages]);
  return { box, content };
}
