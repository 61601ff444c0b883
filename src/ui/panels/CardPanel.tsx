/*
 * Draws a raised card in the panel colours, with its size set on the outer element and its
 * children in a column.
 */
import type { CSSProperties, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { panelPalette, raisedStyle } from '../palette.ts';

interface CardPanelProps {
  children: ReactNode;
  className?: string;
  style?: CSSProperties;
  width?: string | number;
  height?: string | number;
}

/** A raised card whose content is laid out in a column. */
export function CardPanel({ children, className, style, width = 'auto', height = '100%' }: CardPanelProps) {
  // `width` and `height` come after `style`, so sizes given in `style` have no effect: even the
  // defaults `auto` and `100%` replace them.
  return (
    <div
      className={joinClasses('panel raised', className)}
      style={{ ...raisedStyle(panelPalette), ...style, width, height }}
    >
      <div className="raised-face items-stretch!">
        <span className="panel-gloss-block" />
        <div className="relative flex min-w-0 flex-1 flex-col">{children}</div>
      </div>
    </div>
  );
}
