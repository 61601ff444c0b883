/** The turn of a figure that a finger can spin. */
export interface TurntableState {
  /** Radians about the vertical axis. */
  angle: number;
  /** Radians per second. */
  velocity: number;
  /** The pointer that holds the figure. */
  pointerId: number | null;
  /** Horizontal position of that pointer at its last move, in CSS pixels. */
  lastX: number;
  /** Time of that move, in milliseconds. */
  lastMoveTime: number;
}

type PointerInput = Pick<
  PointerEvent,
  'type' | 'pointerId' | 'clientX' | 'timeStamp' | 'button' | 'isPrimary'
>;

const radiansPerPixel = 0.012;
const greatestSpeed = 9;
/** A finger that rested longer than this before it was lifted does not fling the figure. */
const flingWithinMs = 85;
const slowdownPerSecond = 8;
const slowestSpeed = 0.02;

export const createTurntable = (): TurntableState => ({
  angle: 0,
  velocity: 0,
  pointerId: null,
  lastX: 0,
  lastMoveTime: 0,
});

/** Returns whether the pointer now holds the figure. */
export function grab(table: TurntableState, pointer: PointerInput): boolean {
  if (table.pointerId !== null || pointer.button !== 0 || !pointer.isPrimary) return false;
  table.pointerId = pointer.pointerId;
  table.lastX = pointer.clientX;
  table.lastMoveTime = pointer.timeStamp;
  table.velocity = 0;
  return true;
}

export function drag(table: TurntableState, { clientX, pointerId, timeStamp }: PointerInput) {
  if (pointerId !== table.pointerId || clientX === table.lastX) return;
  const step = (clientX - table.lastX) * radiansPerPixel;
  const elapsed = timeStamp - table.lastMoveTime;
  const speed = Math.max(-greatestSpeed, Math.min(greatestSpeed, (step * 1000) / Math.max(elapsed, 8)));
  table.angle += step;
  table.velocity = elapsed > flingWithinMs ? 0 : 0.35 * table.velocity + 0.65 * speed;
  table.lastX = clientX;
  table.lastMoveTime = timeStamp;
}

export function letGo(table: TurntableState, { pointerId, timeStamp, type }: PointerInput) {
  if (pointerId !== table.pointerId) return;
  table.pointerId = null;
  if (type !== 'pointerup' || timeStamp - table.lastMoveTime > flingWithinMs) table.velocity = 0;
}

/** Continues a fling by one frame. */
export function spin(table: TurntableState, seconds: number) {
  if (table.pointerId !== null || table.velocity === 0) return;
  const left = Math.exp(-slowdownPerSecond * Math.min(seconds, 0.05));
  table.angle += (table.velocity * (1 - left)) / slowdownPerSecond;
  table.velocity *= left;
  if (Math.abs(table.velocity) < slowestSpeed) table.velocity = 0;
}
