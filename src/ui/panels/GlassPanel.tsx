/*
 * Draws a translucent, right-to-left row with a gloss over its upper part; the gloss ignores the
 * pointer and lies beneath the content.
 */
import type { CSSProperties, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

interface GlassPanelProps {
  children: ReactNode;
  className?: string;
  style?: CSSProperties;
  height?: string | number;
}

/** A translucent row for coloured backgrounds. */
export function GlassPanel({ children, className, style, height = 'auto' }: GlassPanelProps) {
  // The minimum of 48 pixels applies only to `auto`; an explicit height may be smaller. `style`
  // comes last and can replace both.
  return (
    <div
      dir="rtl"
      className={joinClasses(
        'relative flex items-center overflow-hidden rounded-md border border-white/40 bg-white/10 shadow-[0_6px_18px_rgb(0_0_0/22%)]',
        className,
      )}
      style={{ height, minHeight: height === 'auto' ? 48 : undefined, ...style }}
    >
      <span className="pointer-events-none absolute inset-x-0 top-0 h-[55%] bg-[linear-gradient(rgb(255_255_255/9%)_96%,transparent)]" />
      <div className="relative flex min-w-0 flex-1 items-center">{children}</div>
    </div>
  );
}
