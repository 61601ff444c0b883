import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import type { MediaEntry } from '#rules/records/staffServer.ts';

/** An even number, because there are two columns. */
const blockSize = 40;
const tileHeight = 64;
const gap = 6;
/** Blocks are drawn this many pixels before they come into sight. */
const aheadPx = 600;

interface TileGridProps {
  entries: MediaEntry[];
  /** The scrolling element around the grid. */
  scroller: RefObject<HTMLElement | null>;
  children: (entry: MediaEntry) => ReactNode;
}

/** Two columns of tiles in blocks, of which only those near the visible part are drawn: a folder may hold thousands. */
export function TileGrid({ entries, scroller, children }: TileGridProps) {
  const blocks = Array.from({ length: Math.ceil(entries.length / blockSize) }, (_, index) =>
    entries.slice(index * blockSize, (index + 1) * blockSize),
  );
  return (
    <div className="flex flex-col" style={{ gap }}>
      {blocks.map((block, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a block is a place in the grid, whatever stands there.
        <TileBlock key={index} entries={block} scroller={scroller}>
          {children}
        </TileBlock>
      ))}
    </div>
  );
}

function TileBlock({ entries, scroller, children }: TileGridProps) {
  const block = useRef<HTMLDivElement>(null);
  const [isNear, setNear] = useState(false);

  useEffect(() => {
    if (!block.current) return;
    const observer = new IntersectionObserver((changes) => setNear(changes.at(-1)?.isIntersecting ?? false), {
      root: scroller.current,
      rootMargin: `${aheadPx}px 0px`,
    });
    observer.observe(block.current);
    return () => observer.disconnect();
  }, [scroller]);

  const rows = Math.ceil(entries.length / 2);
  return (
    <div
      ref={block}
      className="grid grid-cols-2"
      style={{ gap, gridAutoRows: tileHeight, height: rows * (tileHeight + gap) - gap }}
    >
      {isNear && entries.map(children)}
    </div>
  );
}
