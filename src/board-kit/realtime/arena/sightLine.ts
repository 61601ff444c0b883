interface Point {
  x: number;
  y: number;
  z: number;
}

/** Half a character's width; whoever covers just an arm may stay. */
const halfWidth = 0.25;
/** Whoever hides no more than the feet of the character behind him may stay. */
const kneeHeight = 0.5;
/** Part of the way to the character from which on others stand beside him. */
const besideFrom = 0.95;
/** Keeps a character at the very edge from flickering. */
const edge = 0.08;

/**
 * Whether a character at `other`, as tall as `height`, hides the one at `subject` from the eye. `hides` is the last
 * answer.
 */
export function hidesSubject(
  eye: Point,
  subject: Point,
  other: Point,
  height: number,
  hides: boolean,
): boolean {
  const [dx, dz] = [subject.x - eye.x, subject.z - eye.z];
  const distance = Math.hypot(dx, dz);
  if (distance === 0) return false;
  const [x, z] = [other.x - eye.x, other.z - eye.z];
  const part = (x * dx + z * dz) / distance ** 2;
  if (part <= 0 || part >= besideFrom) return false;
  const aside = Math.abs(x * dz - z * dx) / distance;
  const sightHeight = eye.y + (subject.y + kneeHeight - eye.y) * part;
  return aside < halfWidth * (1 + part) + (hides ? edge : 0) && sightHeight < other.y + height;
}
