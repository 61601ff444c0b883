import type { GroundMove } from '#rules/arenaMotion.ts';
import type { ArenaOrbit } from './ArenaFollowCamera.tsx';
import type { StickValue } from './RealtimeJoystick.tsx';

type Direction = 'up' | 'down' | 'left' | 'right';

export const arenaKeyDirections: Readonly<Record<string, Direction>> = {
  KeyW: 'up',
  ArrowUp: 'up',
  KeyS: 'down',
  ArrowDown: 'down',
  KeyA: 'left',
  ArrowLeft: 'left',
  KeyD: 'right',
  ArrowRight: 'right',
};

/** Keys typed into a field or a dialog do not steer. */
export const isTyping = (target: EventTarget | null) =>
  target instanceof Element &&
  target.closest(
    'input, textarea, select, [contenteditable=""], [contenteditable="true"], [role="dialog"]',
  ) !== null;

const clampStick = (value: number) => Math.min(1, Math.max(-1, value));

/** What the player holds and presses now. */
export class ArenaControls {
  stick: StickValue = { x: 0, y: 0 };
  /** The finger that turns the camera, in CSS pixels. */
  drag: { pointerId: number; x: number; y: number } | null = null;
  private readonly held = new Set<string>();
  private isJumpWanted = false;

  requestJump() {
    this.isJumpWanted = true;
  }

  /** True once for each request. */
  takeJump(): boolean {
    const isWanted = this.isJumpWanted;
    this.isJumpWanted = false;
    return isWanted;
  }

  /** Returns true when the key steers. */
  press({ code, repeat }: Pick<KeyboardEvent, 'code' | 'repeat'>, canJump: boolean): boolean {
    if (canJump && code === 'Space') {
      if (!repeat) this.requestJump();
      return true;
    }
    if (!Object.hasOwn(arenaKeyDirections, code)) return false;
    this.held.add(code);
    return true;
  }

  lift(code: string) {
    this.held.delete(code);
  }

  release() {
    this.stick = { x: 0, y: 0 };
    this.held.clear();
    this.isJumpWanted = false;
    this.drag = null;
  }

  /** Direction on the ground, seen from the camera: up is where it looks. */
  move({ renderedYaw }: Pick<ArenaOrbit, 'renderedYaw'>): GroundMove {
    const isHeld = (direction: Direction) =>
      Number([...this.held].some((code) => arenaKeyDirections[code] === direction));
    const right = clampStick(this.stick.x + isHeld('right') - isHeld('left'));
    const forward = clampStick(-this.stick.y + isHeld('up') - isHeld('down'));
    const length = Math.max(1, Math.hypot(right, forward));
    const [sin, cos] = [Math.sin(renderedYaw), Math.cos(renderedYaw)];
    return { x: (forward * sin - right * cos) / length, z: (forward * cos + right * sin) / length };
  }
}
