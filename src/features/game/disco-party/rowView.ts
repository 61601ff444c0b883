import { MathUtils } from 'three';
import type { CameraDirector } from './cameraDirector.ts';
import { frontRowReach, hasBackRow } from './dancerPlaces.ts';

/** From the middle of a dancer: his arms stretched out, and the mark round the viewer's. */
const dancerReach = 0.35;
const ownReach = 0.5;
/**
 * Further away names would touch; the camera then shows one part of the row after the other. Close shots may go on until
 * half of the picture is `widest`.
 */
const farthest = 1.5;
const widest = 1.75;
/** Half the height that two rows need between the players' badges and the chat. */
const twoRows = 2.3;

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
  const reach = Math.max(frontRowReach(dancerCount) + dancerReach, Math.abs(ownX) + ownReach);
  const seenHeight = position.distanceTo(look) * Math.tan((fov * Math.PI) / 360);
  const seen = seenHeight * aspect;
  const rowAway = Math.min(reach / seen, Math.max(farthest, widest / seen));
  const away = Math.max(1, rowAway, hasBackRow(dancerCount) ? twoRows / seenHeight : 0);
  const halfWidth = seen * away;
  /** Between the ends of the row and those of the picture, whichever is longer. */
  const room = Math.abs(halfWidth - reach);
  const subject =
    halfWidth < reach ? lerp(clamp(ownX, -room, room), room * Math.sign(end), Math.abs(end)) : look.x;
  return { away, aside: clamp(subject, -room, room) - look.x, halfWidth };
}
