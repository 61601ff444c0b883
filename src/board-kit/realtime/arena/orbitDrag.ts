/*
 * Turns pointer events into changes of the shared orbit. The drag in `controls` holds the finger's
 * id and last position: pointer down sets it, moves replace it, and the end of that same pointer
 * clears it.
 */
import type { PointerEvent } from 'react';
import type { ArenaOrbit } from './ArenaFollowCamera.tsx';
import type { ArenaControls } from './arenaControls.ts';
import type { OrbitCamera } from './arenaGame.ts';

const yawPerPixel = 0.008;
const pitchPerPixel = 0.006;

/** Pointer handlers that turn the camera with one finger. */
export function orbitDrag(
  controls: ArenaControls,
  orbit: ArenaOrbit,
  { pitchRange: [least, most] }: OrbitCamera,
  isEnabled: boolean,
) {
  // Letting go may fire both pointerup and lostpointercapture; the id check makes the second call
  // harmless.
  const end = ({ pointerId }: PointerEvent) => {
    if (controls.drag?.pointerId === pointerId) controls.drag = null;
  };
  return {
    onPointerDown({ button, clientX, clientY, currentTarget, pointerId }: PointerEvent<HTMLElement>) {
      // A second finger can't take over a running drag.
      if (!isEnabled || controls.drag || button !== 0) return;
      controls.drag = { pointerId, x: clientX, y: clientY };
      // Moves keep arriving here when the finger leaves the element.
      currentTarget.setPointerCapture(pointerId);
    },
    onPointerMove({ clientX, clientY, pointerId }: PointerEvent<HTMLElement>) {
      const last = controls.drag;
      if (last?.pointerId !== pointerId) return;
      // 100 pixels to the right lower the yaw by 0.8 radians.
      orbit.yaw -= (clientX - last.x) * yawPerPixel;
      orbit.pitch = Math.min(most, Math.max(least, orbit.pitch + (clientY - last.y) * pitchPerPixel));
      controls.drag = { pointerId, x: clientX, y: clientY };
    },
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
  };
}
