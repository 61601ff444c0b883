/*
 * Turns pointer events on the canvas into shots. A press on an own disc starts a pull, window
 * listeners then follow the fingers, and lifting the first finger shoots if the pull is long
 * enough and the host is not locked. A second finger on a touch screen can steer the pull. The
 * pull is replaced rather than changed in place, and the host is told through `changed` when it
 * starts, moves or ends.
 */
import type { FootballDisc, FootballShotInput } from '#rules/football/football.ts';
import { footballDiscRadius } from '#rules/football/pitch.ts';
import type { PitchView, Point } from '../pitchView.ts';
import { addSteering, minimumPull, movePull, type Pull, pullPower, startPull, steerPull } from './pull.ts';

/** CSS pixels around a disc in which a finger takes it. */
const pickRadius = 70;

interface AimHost {
  canvas: HTMLCanvasElement;
  view(): PitchView;
  /** The viewer may not shoot now. */
  isLocked(): boolean;
  ownDiscs(): readonly FootballDisc[];
  /** Position on the pitch under a canvas point, with the camera's zoom. */
  pitchPoint(point: Point): Point;
  changed(): void;
  shoot(shot: FootballShotInput): void;
}

export function pickDisc(discs: readonly FootballDisc[], { x, y }: Point, { scale, unit }: PitchView) {
  let nearest: FootballDisc | null = null;
  // The finger's radius in units of the pitch: with `unit` 2 and `scale` 1.75 it is 70 * 2 / 1.75
  // = 80, unless three disc radii are more.
  let least = Math.max((pickRadius * unit) / scale, 3 * footballDiscRadius);
  for (const disc of discs) {
    const distance = Math.hypot(disc.x - x, disc.y - y);
    // A disc exactly at the limit still counts; of two equally near ones the first in the list
    // stays.
    if (distance > least || (nearest && distance === least)) continue;
    nearest = disc;
    least = distance;
  }
  return nearest;
}

/** Shooting like with a slingshot: hold a disc, pull back, let go. */
export class Aim {
  pull: Pull | null = null;
  readonly #host: AimHost;
  /** Listeners on the window, which follow the fingers over the whole page. */
  #windowListeners: AbortController | null = null;

  constructor(host: AimHost) {
    this.#host = host;
    host.canvas.addEventListener('pointerdown', this.#press);
  }

  get power() {
    return this.pull ? pullPower(this.#host.view(), this.pull.length) : 0;
  }

  /** The pull is long enough to shoot. */
  get isArmed() {
    return this.pull !== null && this.pull.length >= minimumPull(this.#host.view());
  }

  cancel() {
    if (!this.pull) return;
    // One abort removes all the window listeners together. Without a pull the method has already
    // returned, so the host is not told twice.
    this.#windowListeners?.abort();
    this.#windowListeners = null;
    this.pull = null;
    this.#host.changed();
  }

  destroy() {
    this.#windowListeners?.abort();
    this.#host.canvas.removeEventListener('pointerdown', this.#press);
  }

  #canvasPoint({ clientX, clientY }: PointerEvent): Point {
    const { canvas } = this.#host;
    const { height, left, top, width } = canvas.getBoundingClientRect();
    // Converts from the size on the page to the canvas's own pixels: shown 390 wide with 780
    // inside, an offset of 100 becomes 200. The lower bound of 1 avoids a division by zero for a
    // canvas without size.
    return {
      x: ((clientX - left) * canvas.width) / Math.max(1, width),
      y: ((clientY - top) * canvas.height) / Math.max(1, height),
    };
  }

  /**
   * An arrow function in a field keeps `this` and is the same object for adding and removing the
   * listener.
   */
  readonly #press = (event: PointerEvent) => {
    if (event.button !== 0 || this.#host.isLocked()) return;
    const view = this.#host.view();
    const point = this.#canvasPoint(event);
    const isTouch = event.pointerType === 'touch';
    if (this.pull) {
      // Only a touch may join a pull begun by touch, and only while no other finger steers.
      if (!isTouch || !this.pull.isTouch || this.pull.steering) return;
      this.pull = addSteering(view, this.pull, event.pointerId, point);
      event.preventDefault();
      return;
    }
    const disc = pickDisc(this.#host.ownDiscs(), this.#host.pitchPoint(point), view);
    if (!disc) return;
    event.preventDefault();
    this.pull = startPull(disc.num, event.pointerId, isTouch, point);
    this.#followFingers();
    this.#host.changed();
  };

  #followFingers() {
    this.#windowListeners = new AbortController();
    const options = { capture: true, signal: this.#windowListeners.signal };
    window.addEventListener('pointermove', (event) => this.#move(event), options);
    window.addEventListener('pointerup', (event) => this.#release(event), options);
    window.addEventListener('pointercancel', (event) => this.#lose(event), options);
    window.addEventListener('blur', () => this.cancel(), options);
  }

  #move(event: PointerEvent) {
    const { pull } = this;
    if (!pull) return;
    const view = this.#host.view();
    if (event.pointerId === pull.pointerId) this.pull = movePull(view, pull, this.#canvasPoint(event));
    else if (event.pointerId === pull.steering?.pointerId) {
      this.pull = steerPull(view, pull, this.#canvasPoint(event));
    } else return;
    this.#host.changed();
  }

  #release(event: PointerEvent) {
    // Takes in the point where the finger was lifted, which may differ from that of the last move.
    this.#move(event);
    const { pull } = this;
    if (event.pointerId !== pull?.pointerId) return this.#lose(event);
    // `isArmed` and `power` depend on the pull, so both are read before `cancel` clears it.
    const isShot = this.isArmed && !this.#host.isLocked();
    const { power } = this;
    this.cancel();
    if (!isShot) return;
    // On a turned view the pitch's directions are opposite to the screen's: an aim angle of 0 then
    // shoots with `dirX` -1.
    const sign = this.#host.view().isTurned ? -1 : 1;
    const dirX = sign * Math.cos(pull.aimAngle);
    const dirY = sign * Math.sin(pull.aimAngle);
    this.#host.shoot({ discNum: pull.discNum, dirX, dirY, power });
  }

  #lose({ pointerId }: PointerEvent) {
    if (pointerId === this.pull?.pointerId) this.cancel();
    else if (this.pull && pointerId === this.pull.steering?.pointerId) {
      // The first finger keeps the pull, and another touch may steer it later.
      this.pull = { ...this.pull, steering: null };
    }
  }
}
