/*
 * Draws a raised row that takes its colours from `panelPalette` and its height from the caller.
 * Only the face gets a height; the outer element grows around it. Entries in `style` are spread
 * last and so replace the palette's variables.
 */
import type { CSSProperties, ReactNode } from 'react';
import { clampPanelHeight } from '../dialogs/panelHeight.ts';
import { joinClasses } from '../joinClasses.ts';
import { buttonDepth, panelPalette, raisedStyle } from '../palette.ts';

interface BarPanelProps {
  children: ReactNode;
  className?: string;
  style?: CSSProperties;
  height?: string | number;
}

/** A raised row over the full width. */
export function BarPanel({ children, className, style, height = 'auto' }: BarPanelProps) {
  const barHeight = clampPanelHeight(height);
  // The side below the face takes part of a fixed height: 60 after clamping leaves 56 for the
  // face.
  const faceHeight = barHeight === 'auto' ? { minHeight: 48 } : { height: barHeight - buttonDepth };
  return (
    <div
      className={joinClasses('panel raised box-content! w-auto', className)}
      style={{ ...raisedStyle(panelPalette), ...style }}
    >
      <div className="raised-face" style={faceHeight}>
        <span className="panel-gloss-band" />
        <div className="relative flex min-w-0 flex-1 items-center">{children}</div>
      </div>
    </div>
  );
}
