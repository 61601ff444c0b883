/** How far outside the visible area parts are still drawn, in pixels. */
const marginPx = 1500;

/** Reports when parts of a scrolling list come near its visible area or leave it. */
export function watchNearbyParts(list: HTMLElement) {
  const listeners = new Map<Element, (entry: IntersectionObserverEntry) => void>();
  const observer = new IntersectionObserver(
    (entries) => {
      for (const entry of entries) listeners.get(entry.target)?.(entry);
    },
    { root: list, rootMargin: `${marginPx}px 0px` },
  );
  return (part: Element, listener: (entry: IntersectionObserverEntry) => void) => {
    listeners.set(part, listener);
    observer.observe(part);
    return () => {
      listeners.delete(part);
      observer.unobserve(part);
    };
  };
}

export type WatchNearbyPart = ReturnType<typeof watchNearbyParts>;
