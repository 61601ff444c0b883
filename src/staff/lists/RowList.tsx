import { createContext, type ReactNode, useCallback, useLayoutEffect, useRef, useState } from 'react';
import { findShift } from './findShift.ts';

/** Rows drawn above and below the visible ones. */
const spareRows = 6;

/** Keeps all rows in their places while a row's menu is open. */
export const HoldRows = createContext<(isHeld: boolean) => void>(() => {});

interface RowListProps<Row> {
  rows: readonly Row[];
  /** The same for all rows, in pixels, with the gap below. */
  rowHeight: number;
  keyOf: (row: Row) => string;
  /** Below the last row, for a floating button. */
  endSpace?: number;
  children: (row: Row) => ReactNode;
}

/**
 * A scrolling list of thousands of rows that only draws those in sight. It fills its parent. When its rows change, those
 * in sight stay there; give it a new `key` when it should start from the top again.
 */
export function RowList<Row>({ rows, rowHeight, keyOf, endSpace, children }: RowListProps<Row>) {
  const box = useRef<HTMLDivElement>(null);
  const [isHeld, setHeld] = useState(false);
  const [shown, setShown] = useState(rows);
  if (!isHeld && shown !== rows) setShown(rows);

  const [view, setView] = useState({ first: 0, count: 12 });
  /** What the user saw last: the browser has already moved the list when its rows become fewer. */
  const seen = useRef({ top: 0, rows: shown });
  const look = useCallback(() => {
    if (!box.current) return;
    const { scrollTop, clientHeight } = box.current;
    seen.current.top = scrollTop;
    const first = Math.max(0, Math.floor(scrollTop / rowHeight) - spareRows);
    const count = Math.ceil(clientHeight / rowHeight) + 2 * spareRows;
    setView((held) => (held.first === first && held.count === count ? held : { first, count }));
  }, [rowHeight]);

  useLayoutEffect(() => {
    const list = box.current;
    if (!list) return;
    const size = new ResizeObserver(look);
    size.observe(list);
    list.addEventListener('scroll', look, { passive: true });
    return () => {
      size.disconnect();
      list.removeEventListener('scroll', look);
    };
  }, [look]);

  useLayoutEffect(() => {
    const { top, rows: before } = seen.current;
    seen.current.rows = shown;
    if (!box.current || before === shown || top === 0) return;
    const first = Math.floor(top / rowHeight);
    const inSight = before.slice(first, first + Math.ceil(box.current.clientHeight / rowHeight));
    box.current.scrollTop = top + findShift(inSight.map(keyOf), first, shown.map(keyOf)) * rowHeight;
    look();
  }, [shown, rowHeight, keyOf, look]);

  const first = Math.min(view.first, Math.max(0, shown.length - view.count));
  return (
    <HoldRows value={setHeld}>
      <div
        ref={box}
        className="min-h-0 flex-1 overflow-y-auto overscroll-contain rounded-xl"
        style={{ paddingBottom: endSpace }}
      >
        <ul
          className="relative overflow-clip rounded-xl bg-white"
          style={{ height: shown.length * rowHeight }}
        >
          {shown.slice(first, first + view.count).map((row, index) => (
            <li
              key={keyOf(row)}
              aria-setsize={shown.length}
              aria-posinset={first + index + 1}
              className="absolute inset-x-0 border-b border-ink/8"
              style={{ top: (first + index) * rowHeight, height: rowHeight }}
            >
              {children(row)}
            </li>
          ))}
        </ul>
      </div>
    </HoldRows>
  );
}
