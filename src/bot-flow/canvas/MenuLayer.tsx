/*
 * Draws the shell shared by the canvas's menus: a backdrop over the whole window and the menu
 * above it, both in a portal on the body, outside the canvas's clipping and stacking. Only the
 * backdrop calls `onClose`, so entries passed as children must see to closing themselves.
 */
import type { CSSProperties, ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { joinClasses } from '#ui/joinClasses.ts';
import { layerIndex } from '#ui/layers.ts';

interface MenuLayerProps {
  label: string;
  onClose: () => void;
  isDimmed?: boolean;
  className: string;
  /**
   * A `zIndex` in here has no effect, as the layer's own is set after it.
   */
  style: CSSProperties;
  children: ReactNode;
}

/** A menu at a point of the window, over a backdrop that closes it. */
export function MenuLayer({ label, onClose, isDimmed, className, style, children }: MenuLayerProps) {
  // Both elements share this index; the menu covers the backdrop because it comes later.
  const zIndex = layerIndex('menu');
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps the browser's own menu away.
    <div lang="fa" dir="rtl" onContextMenu={(event) => event.preventDefault()}>
      <button
        type="button"
        tabIndex={-1}
        aria-label="بستن منو"
        onClick={onClose}
        className={joinClasses('fixed inset-0 cursor-default', isDimmed && 'bg-black/20')}
        style={{ zIndex }}
      />
      <div
        role="menu"
        aria-label={label}
        className={joinClasses('flow-menu', className)}
        style={{ ...style, zIndex }}
      >
        {children}
      </div>
    </div>,
    document.body,
  );
}
