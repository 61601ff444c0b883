/*
 * Turns one pointer's movement into yaw and pitch, written straight into the caller's orbit
 * object, from the press until release, cancel or lost capture.
 */
import { type PointerEvent, useRef } from 'react';
import type { ArenaOrbit } from './ArenaFollowCamera.tsx';
import type { OrbitCamera } from './arenaGame.ts';

const yawPerPixel = 0.008;
const pitchPerPixel = 0.006;

/** Pointer handlers that turn the camera with one finger. */
export function useOrbitDrag(
  orbit: ArenaOrbit,
  { pitchRange: [least, most] }: OrbitCamera,
  isEnabled: boolean,
) {
  const drag = useRef<{ id: number; x: number; y: number } | null>(null);
  const end = ({ pointerId }: PointerEvent) => {
    if (drag.current?.id === pointerId) drag.current = null;
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      // A second finger is ignored while the first one drags, so it cannot take over the turn.
      if (!isEnabled || drag.current || event.button !== 0) return;
      drag.current = { id: event.pointerId, x: event.clientX, y: event.clientY };
      event.currentTarget.setPointerCapture(event.pointerId);
    },
    onPointerMove({ clientX, clientY, pointerId }: PointerEvent<HTMLElement>) {
      const last = drag.current;
      // Without a drag the id is undefined and matches no pointer, so plain hovering ends here
      // too.
      if (last?.id !== pointerId) return;
      // Dragging 100 pixels to the right lowers yaw by 0.8.
      orbit.yaw -= (clientX - last.x) * yawPerPixel;
      orbit.pitch = Math.min(most, Math.max(least, orbit.pitch + (clientY - last.y) * pitchPerPixel));
      drag.current = { id: pointerId, x: clientX, y: clientY };
    },
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
  };
}
