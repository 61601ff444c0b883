/*
 * Zooms an element by double click or pinch and moves it by dragging. Changes go through `show`,
 * which limits the offset, records the view in a ref and writes the transform. Pinching uses touch
 * events and dragging pointer events, and a pinch suspends dragging.
 */
import { type PointerEvent, type RefObject, type TouchEvent, useRef } from 'react';
import { keepInBox, type Point } from './pictureArea.ts';

const farthestZoom = 4;

function clampZoom(zoom: number): number {
  return Math.min(farthestZoom, Math.max(1, zoom));
}

function fingerDistance(event: TouchEvent): number {
  const [first, second] = [event.touches[0], event.touches[1]];
  return first && second ? Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY) : 0;
}

/**
 * Pointer handlers that zoom and move an element through its style, without rendering. Mount a new element for a new
 * picture. The picture itself is the element's last child.
 */
export function useZoom(element: RefObject<HTMLElement | null>) {
  const view = useRef({ zoom: 1, offset: { x: 0, y: 0 } });
  const pinch = useRef<{ distance: number; zoom: number } | null>(null);
  /** Pointer position minus the picture's offset at the start of the drag. */
  const drag = useRef<Point | null>(null);

  const show = (zoom: number, wanted: Point, isSmooth = false) => {
    if (!element.current) return;
    const { lastElementChild: picture, offsetHeight: height, offsetWidth: width } = element.current;
    const box = { width, height };
    // Until the picture has loaded its natural size is 0, which would turn the offset into NaN, so
    // the box is used instead.
    const isLoaded = picture instanceof HTMLImageElement && picture.naturalWidth > 0;
    const size = isLoaded ? { width: picture.naturalWidth, height: picture.naturalHeight } : box;
    const offset = keepInBox(wanted, box, size, zoom);
    // Stores the limited offset, not the wanted one, so the next drag starts from where the
    // picture really is.
    view.current = { zoom, offset };
    element.current.style.transition = isSmooth ? 'transform 200ms ease' : 'none';
    element.current.style.transform = `translate(${offset.x}px, ${offset.y}px) scale(${zoom})`;
  };
  const endDrag = () => {
    drag.current = null;
  };

  return {
    onDoubleClick: () => {
      if (view.current.zoom > 1) show(1, { x: 0, y: 0 }, true);
      else show(2, view.current.offset, true);
    },
    onTouchStart: (event: TouchEvent) => {
      if (event.touches.length !== 2) return;
      // The first finger may already have started a drag, which would compete with the pinch.
      drag.current = null;
      pinch.current = { distance: fingerDistance(event), zoom: view.current.zoom };
    },
    onTouchMove: (event: TouchEvent) => {
      if (!pinch.current || event.touches.length !== 2) return;
      // From zoom 2, fingers moving from 100 to 150 pixels apart give 3; 300 would give 6 and is
      // held at 4.
      const zoom = clampZoom(pinch.current.zoom * (fingerDistance(event) / pinch.current.distance));
      show(zoom, zoom === 1 ? { x: 0, y: 0 } : view.current.offset);
    },
    onTouchEnd: () => {
      // Lifting one finger ends the pinch; the other must press again to drag.
      pinch.current = null;
    },
    onPointerDown: (event: PointerEvent) => {
      const { zoom, offset } = view.current;
      // At zoom 1 the picture fits its box, so there is nothing to drag.
      if (zoom > 1 && !pinch.current)
        drag.current = { x: event.clientX - offset.x, y: event.clientY - offset.y };
    },
    onPointerMove: (event: PointerEvent) => {
      if (!drag.current || pinch.current) return;
      // A press at 300 with offset 50 stores 250, so moving to 320 asks for offset 70.
      show(view.current.zoom, { x: event.clientX - drag.current.x, y: event.clientY - drag.current.y });
    },
    onPointerUp: endDrag,
    onPointerCancel: endDrag,
    onPointerLeave: endDrag,
  };
}
