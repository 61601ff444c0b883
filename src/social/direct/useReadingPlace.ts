import { useEffect } from 'react';

/**
 * Keeps what is being read in place when messages below it arrive, change or disappear. What happens above moves nothing,
 * as the list is laid out from its end. The browser's own anchoring is off: it would hold on to a whole day, and older
 * messages extend a day upwards.
 */
export function useReadingPlace(list: HTMLElement | null) {
  useEffect(() => {
    const content = list?.firstElementChild;
    if (!list || !content) return;
    let row: Element | undefined;
    let top = 0;
    const remember = () => {
      row = undefined;
      // At the end, the list follows new messages.
      if (list.scrollTop > -1) return;
      const edge = list.getBoundingClientRect().top;
      const find = (selector: string, side: 'top' | 'bottom') =>
        [...content.querySelectorAll(selector)].find(
          (candidate) => candidate.getBoundingClientRect()[side] >= edge,
        );
      // After a long jump the messages are not drawn yet, only the boxes of their parts.
      row = find('.message-row', 'top') ?? find('.message-part', 'bottom');
      top = row?.getBoundingClientRect().top ?? 0;
    };
    const restore = () => {
      const moved = row?.isConnected ? row.getBoundingClientRect().top - top : 0;
      if (Math.abs(moved) >= 1) list.scrollTop += moved;
      remember();
    };
    const observer = new ResizeObserver(restore);
    observer.observe(content);
    list.addEventListener('scroll', remember, { passive: true });
    return () => {
      observer.disconnect();
      list.removeEventListener('scroll', remember);
    };
  }, [list]);
}
