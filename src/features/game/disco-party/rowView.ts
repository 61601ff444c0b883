import { MathUtils } from 'three';
import type { CameraDirector } from './cameraDirector.ts';
import { frontRowReach } from './dancerPlaces.ts';

/** A dancer with arms stretched out, from his middle. */
const dancerReach = 0.35;
/** Further away names could not be read; the camera then shows one part of the row after the other. */
const farthest = 1.45;

const { clamp, lerp } = MathUtils;

export interface RowView {
  /** Factor of the camera's distance from the point it looks at. */
  away: number;
  /** Units by which the camera and that point move to the right. */
  aside: number;
  /** Half the width that the screen shows of the row. */
  halfWidth: number;
}

/**
 * How the camera has to leave its shot on a narrow screen, which would cut off the ends of a row. When the row is too
 * long for it, the shots that look aside show an end and the others keep to `ownX`, the viewer's dancer.
 */
export function viewRow(
  { end, fov, look, position }: CameraDirector,
  aspect: number,
  dancerCount: number,
  ownX: number,
): RowView {
  const reach = frontRowReach(dancerCount) + dancerReach;
  const seen = position.distanceTo(look) * Math.tan((fov * Math.PI) / 360) * aspect;
  const away = clamp(reach / seen, 1, farthest);
  const halfWidth = seen * away;
  /** Between the ends of the row and those of the picture, whichever is longer. */
  const room = Math.abs(halfWidth - reach);
  const subject =
    halfWidth < reach ? lerp(clamp(ownX, -room, room), room * Math.sign(end), Math.abs(end)) : look.x;
  return { away, aside: clamp(subject, -room, room) - look.x, halfWidth };
}
