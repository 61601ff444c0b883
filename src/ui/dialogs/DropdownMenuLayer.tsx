/*
 * Draws the open menu in a portal on the body and keeps it beside its trigger. It is first
 * rendered invisible, then measured and placed before the browser paints. While mounted it is
 * registered in the modal stack, which handles Escape and Tab, while arrow keys are handled here.
 * A press on the backdrop, Escape or a chosen item reports through `onClose`, and the caller
 * unmounts it.
 */
import { type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { playClickSound } from '../buttons/clickSound.ts';
import { joinClasses } from '../joinClasses.ts';
import { layerIndex } from '../layers.ts';
import { PresetText } from '../text/PresetText.tsx';
import type { DropdownMenuItem } from './DropdownMenu.tsx';
import { type MenuPlace, placeMenu } from './menuPlace.ts';
import { openModal } from './modalStack.ts';
import { guardSecondTap } from './secondTap.ts';

interface DropdownMenuLayerProps {
  id: string;
  anchor: RefObject<HTMLElement | null>;
  items: readonly DropdownMenuItem[];
  align: 'start' | 'end';
  onClose: () => void;
}

function moveBetweenItems(event: KeyboardEvent<HTMLElement>) {
  // Other keys give undefined and are left to their usual handling, such as that of the modal
  // stack.
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  event.preventDefault();
  const entries = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="menuitem"]')];
  const current = event.target instanceof HTMLElement ? entries.indexOf(event.target) : -1;
  // With focus on the menu itself `current` is -1: Down gives 0, the first item, and Up gives -1,
  // the last.
  const next = current < 0 && step < 0 ? -1 : current + step;
  // Wraps at both ends. With three items, Down on the last gives 3 % 3 = 0, and Up on the first
  // gives -1, which `at` counts from the end. Without items the index is NaN and nothing is
  // focused.
  entries.at(next % entries.length)?.focus();
}

/** The open menu, with a full-screen layer behind it that closes it. */
export function DropdownMenuLayer({ id, anchor, items, align, onClose }: DropdownMenuLayerProps) {
  const menu = useRef<HTMLDivElement>(null);
  // Null until measured; meanwhile the menu is transparent and takes no presses.
  const [place, setPlace] = useState<MenuPlace | null>(null);
  const itemCount = items.length;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another number of items is another height.
  useLayoutEffect(() => {
    const update = () => {
      if (!anchor.current || !menu.current) return;
      const size = { width: menu.current.offsetWidth, height: menu.current.offsetHeight };
      const viewport = { width: window.innerWidth, height: window.innerHeight };
      setPlace(placeMenu(anchor.current.getBoundingClientRect(), size, viewport, align));
    };
    update();
    const end = new AbortController();
    window.addEventListener('resize', update, { signal: end.signal });
    // Scroll events of inner elements do not bubble, so capturing is needed to follow a trigger
    // inside a scrolling container.
    window.addEventListener('scroll', update, { capture: true, signal: end.signal });
    return () => end.abort();
  }, [anchor, align, itemCount]);

  // The modal is registered once, so its `dismiss` reads the latest `onClose` from here instead of
  // keeping the first.
  const close = useRef(onClose);
  useEffect(() => {
    close.current = onClose;
  });
  useLayoutEffect(() => {
    if (!menu.current) return;
    guardSecondTap();
    // Moves focus into the menu, which the arrow keys need; the returned function unregisters it
    // on unmount.
    return openModal({ element: menu.current, layer: 'menu', dismiss: () => close.current() });
  }, []);

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps events from the React parents of the portal.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div
      lang="fa"
      onClick={(event) => event.stopPropagation()}
      onPointerDown={(event) => event.stopPropagation()}
    >
      <button
        type="button"
        tabIndex={-1}
        aria-label="بستن منو"
        className="fixed inset-0 cursor-default"
        style={{ zIndex: layerIndex('menu') }}
        onMouseDown={(event) => {
          // Keeps the press from moving the focus to the backdrop button.
          event.preventDefault();
          onClose();
        }}
      />
      <div
        ref={menu}
        id={id}
        role="menu"
        tabIndex={-1}
        className={joinClasses('menu', !place && 'pointer-events-none opacity-0')}
        style={{ ...(place ?? { left: 0, top: 0 }), zIndex: layerIndex('menu') }}
        onKeyDown={moveBetweenItems}
      >
        {items.map((item) => (
          <button
            key={item.label}
            type="button"
            role="menuitem"
            className="menu-item"
            onClick={() => {
              playClickSound();
              guardSecondTap();
              // Closing is requested before the action runs, so it happens even if the action
              // throws.
              onClose();
              item.onClick();
            }}
          >
            <PresetText className={joinClasses('font-extrabold', item.variant === 'danger' && 'text-ember!')}>
              {item.label}
            </PresetText>
          </button>
        ))}
      </div>
    </div>,
    document.body,
  );
}
