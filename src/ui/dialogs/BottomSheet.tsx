/*
 * Slides a modal sheet over the page, rendered into the body. `usePresence` decides whether it is
 * drawn, so it can stay for its leaving motion after `isOpen` has become false. The backdrop, the
 * handle and `useModal` all close it through `onClose`; the parent then has to change `isOpen`.
 * The height of an on-screen keyboard lifts the sheet and limits its height.
 */
import { type ReactNode, useRef } from 'react';
import { createPortal } from 'react-dom';
import { resolveAssetUrl } from '#media/assetManager.ts';
import { useKeyboardInset } from '../fields/keyboardInset.ts';
import { joinClasses } from '../joinClasses.ts';
import { type Layer, layerIndex } from '../layers.ts';
import { Freeze } from '../motion/Freeze.tsx';
import { ownDrags } from '../motion/ownDrags.ts';
import { usePresence } from '../motion/usePresence.ts';
import { AssetImage } from '../pictures/AssetImage.tsx';
import { sheetBackgroundImageUrl, sheetTopImageUrl } from '../pictures/pictures.ts';
import { PresetText } from '../text/PresetText.tsx';
import { useSheetDrag } from './sheetDrag.ts';
import { useModal } from './useModal.ts';

interface BottomSheetProps {
  isOpen: boolean;
  onClose: () => void;
  children?: ReactNode;
  /**
   * False shuts every way out at once: `useModal` gets null, the drag is told so, and the backdrop
   * loses its handler. The children can still close the sheet through the parent.
   */
  dismissible?: boolean;
  /**
   * Also the name for screen readers; without it no heading is drawn over the handle.
   */
  title?: string;
  layer?: Layer;
  /**
   * "gradient" sets no inline style and leaves the background to the stylesheet; "image" overrides
   * it.
   */
  contentBackground?: 'gradient' | 'image';
}

export function BottomSheet({
  isOpen,
  onClose,
  children,
  dismissible = true,
  title,
  layer = 'sheet',
  contentBackground = 'gradient',
}: BottomSheetProps) {
  // Shared by `useModal` and the drag, which both work on the sheet itself, not on the layer
  // around it.
  const sheet = useRef<HTMLDivElement>(null);
  const keyboard = useKeyboardInset(isOpen);
  const { isDrawn, isLeaving, opening } = usePresence(isOpen);
  useModal(isOpen, sheet, layer, dismissible ? onClose : null);
  const dragHandlers = useSheetDrag(sheet, dismissible, onClose);
  // Must stay below the hooks, which React needs in the same order at each render, drawn or not.
  if (!isDrawn) return null;

  // A new `opening` is a new key, so React builds the sheet and the state of its children afresh.
  // While leaving, the layer is inert and takes no more taps or focus. The height is the least of
  // three limits: with a viewport and app height of 800 px and a keyboard of 300 px, these are
  // 624, 720 and 800 - 300 - 8 = 492, so 492 px holds.
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps events from the React parents of the portal.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div
      key={opening}
      lang="fa"
      className={joinClasses('sheet-layer', isLeaving && 'is-leaving')}
      style={{ zIndex: layerIndex(layer) }}
      inert={isLeaving}
      onClick={(event) => event.stopPropagation()}
      onPointerDown={(event) => event.stopPropagation()}
    >
      <button
        type="button"
        tabIndex={-1}
        aria-label="Close bottom sheet"
        className="sheet-backdrop"
        onClick={dismissible ? onClose : undefined}
      />
      <div
        className="sheet-row"
        style={{ bottom: keyboard > 0 ? keyboard : 'var(--app-pwa-bottom-inset, 0px)' }}
      >
        <div
          ref={sheet}
          role="dialog"
          aria-modal="true"
          aria-label={title}
          tabIndex={-1}
          className="sheet"
          style={{ maxHeight: `min(78vh, 720px, var(--app-height, 100 * var(--dvh)) - ${keyboard}px - 8px)` }}
        >
          <Freeze isFrozen={isLeaving}>
            <div ref={ownDrags} className="sheet-handle" {...dragHandlers}>
              <AssetImage src={sheetTopImageUrl} draggable={false} className="block aspect-480/88 w-full" />
              {title && (
                <PresetText as="h2" preset="outlinedWhite" className="sheet-title">
                  {title}
                </PresetText>
              )}
            </div>
            <div
              className="sheet-content"
              style={
                contentBackground === 'image'
                  ? {
                      background: `#10294d url("${resolveAssetUrl(sheetBackgroundImageUrl)}") top / cover no-repeat`,
                    }
                  : undefined
              }
            >
              {children}
            </div>
          </Freeze>
        </div>
      </div>
    </div>,
    document.body,
  );
}
