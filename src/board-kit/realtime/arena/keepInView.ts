import { clamp } from '#rules/plane.ts';

interface GroundPoint {
  x: number;
  z: number;
}

/** The camera as it follows its character, which is at the middle of the picture's width. */
export interface FollowView {
  subject: GroundPoint;
  /** Horizontal direction of the view, in radians. */
  yaw: number;
  /** From the camera to the character, along the ground. */
  distance: number;
  /** Of the camera above the ground. */
  height: number;
  /** Tangents of half the field of view. */
  halfWidth: number;
  halfHeight: number;
  /** How far the camera looks down, in radians. */
  tilt: number;
  /** Part of the lower half of the picture that the controls leave free. */
  freePart: number;
}

/** Least distance from the picture's sides, in units. */
const margin = 0.9;
const furthestBack = 5;

/** How far the camera moves to the right and backwards, so that its character and this point are both in the picture. */
export function keepInView(view: FollowView, point: GroundPoint): { aside: number; back: number } {
  const { distance, freePart, halfHeight, halfWidth, height, subject, tilt, yaw } = view;
  const [dx, dz] = [point.x - subject.x, point.z - subject.z];
  const right = dz * Math.sin(yaw) - dx * Math.cos(yaw);
  const ahead = dx * Math.sin(yaw) + dz * Math.cos(yaw);
  const nearest = height / Math.tan(tilt + Math.atan(freePart * halfHeight));
  const tooNear = nearest - distance - ahead;
  const tooWide = (Math.abs(right) + 2 * margin) / (2 * halfWidth) - distance - ahead / 2;
  const back = clamp(Math.max(tooNear, tooWide), 0, furthestBack);

  const reach = (depth: number) => Math.max(0, halfWidth * depth - margin);
  const missing = Math.max(0, Math.abs(right) - reach(distance + back + ahead));
  return { aside: Math.sign(right) * Math.min(missing, reach(distance + back)), back };
}
