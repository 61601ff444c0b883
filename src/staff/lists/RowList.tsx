import { type ReactNode, useCallback, useState } from 'react';

/** Rows drawn above and below the visible ones. */
const spareRows = 6;

interface RowListProps<Row> {
  rows: readonly Row[];
  /** The same for all rows, in pixels, with the gap below. */
  rowHeight: number;
  keyOf: (row: Row) => string;
  children: (row: Row) => ReactNode;
}

/** A scrolling list of thousands of rows that only draws those in sight. It fills its parent. */
export function RowList<Row>({ rows, rowHeight, keyOf, children }: RowListProps<Row>) {
  const [view, setView] = useState({ first: 0, count: 12 });
  const watch = useCallback(
    (box: HTMLDivElement) => {
      const look = () => {
        const first = Math.max(0, Math.floor(box.scrollTop / rowHeight) - spareRows);
        const count = Math.ceil(box.clientHeight / rowHeight) + 2 * spareRows;
        setView((held) => (held.first === first && held.count === count ? held : { first, count }));
      };
      const size = new ResizeObserver(look);
      size.observe(box);
      box.addEventListener('scroll', look, { passive: true });
      return () => {
        size.disconnect();
        box.removeEventListener('scroll', look);
      };
    },
    [rowHeight],
  );
  const first = Math.min(view.first, Math.max(0, rows.length - view.count));
  return (
    <div ref={watch} className="min-h-0 flex-1 overflow-y-auto overscroll-contain">
      <ul className="relative" style={{ height: rows.length * rowHeight }}>
        {rows.slice(first, first + view.count).map((row, index) => (
          <li
            key={keyOf(row)}
            aria-setsize={rows.length}
            aria-posinset={first + index + 1}
            className="absolute inset-x-0"
            style={{ top: (first + index) * rowHeight, height: rowHeight }}
          >
            {children(row)}
          </li>
        ))}
      </ul>
    </div>
  );
}
