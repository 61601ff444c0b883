/*
 * Stacks three pictures in a column: top and bottom keep 50 and 20 pixels, the middle stretches
 * over the rest.
 */
import { dialogFrameImages } from './frameLook.ts';

/** Fills its positioned parent with the blue frame of dialogs. */
export function DialogFrame() {
  // Presses pass through to what lies behind, and screen readers skip it.
  return (
    <div className="pointer-events-none absolute inset-0 flex flex-col" aria-hidden="true">
      <img src={dialogFrameImages.top} alt="" draggable={false} className="h-[50px] w-full max-w-none" />
      <img
        src={dialogFrameImages.middle}
        alt=""
        draggable={false}
        className="min-h-0 w-full max-w-none flex-1"
      />
      <img src={dialogFrameImages.bottom} alt="" draggable={false} className="h-5 w-full max-w-none" />
    </div>
  );
}
