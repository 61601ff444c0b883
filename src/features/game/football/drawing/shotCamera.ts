/*
 * Eases the camera towards the ball while one is given and back to the whole pitch when it becomes
 * null. Each change between the two begins a `Move` that remembers the zoom and focus it started
 * from. `update` must be called on each frame, as time advances only by the seconds passed in.
 */
import type { Cameras } from 'phaser';
import { clampFocus, type PitchView, type Point } from '../pitchView.ts';

const closeZoom = 1.035;
/** Seconds. */
const approachTime = 0.85;
const returnTime = 1.05;
/** Part of the way to the ball per second. */
const followRate = 2.8;

const easeOutQuart = (part: number) => 1 - (1 - part) ** 4;
const easeInOutCubic = (part: number) => (part < 0.5 ? 4 * part ** 3 : 1 - (2 - 2 * part) ** 3 / 2);

interface Move {
  isCloser: boolean;
  /** Seconds since it began. */
  time: number;
  zoom: number;
  focus: Point;
}

/** Moves slightly closer and follows the ball once it has been hit. */
export class ShotCamera {
  readonly #camera: Cameras.Scene2D.Camera;
  #zoom = 1;
  /**
   * Null means at rest: `update` then does nothing until there is a ball.
   */
  #focus: Point | null = null;
  #move: Move | null = null;

  constructor(camera: Cameras.Scene2D.Camera) {
    this.#camera = camera;
  }

  reset() {
    this.#zoom = 1;
    this.#focus = null;
    this.#move = null;
    this.#camera.setZoom(1).setScroll(0, 0);
  }

  /** `ball`: its canvas position while the camera follows it, else null. */
  update(view: PitchView, ball: Point | null, seconds: number) {
    const isCloser = ball !== null;
    const middle = { x: view.w / 2, y: view.h / 2 };
    if (!isCloser && !this.#focus) return;
    const focus = this.#focus ?? middle;
    // Also true when there is no move yet. Starting from the current zoom and focus keeps the
    // picture from jumping when the direction changes halfway.
    if (this.#move?.isCloser !== isCloser) this.#move = { isCloser, time: 0, zoom: this.#zoom, focus };
    const move = this.#move;
    move.time += seconds;
    if (ball) {
      const part = easeOutQuart(Math.min(1, move.time / approachTime));
      this.#zoom = move.zoom + part * (closeZoom - move.zoom);
      const target = clampFocus(view, ball, this.#zoom);
      // Independent of the frame rate: the step at 1/60 second is about 4.6% of the remaining way.
      const step = 1 - Math.exp(-followRate * seconds);
      this.#focus = { x: focus.x + step * (target.x - focus.x), y: focus.y + step * (target.y - focus.y) };
    } else {
      // Ends on exact values and clears the focus, which brings the camera to rest.
      if (move.time >= returnTime) return this.reset();
      const part = easeInOutCubic(move.time / returnTime);
      this.#zoom = move.zoom + part * (1 - move.zoom);
      this.#focus = {
        x: move.focus.x + part * (middle.x - move.focus.x),
        y: move.focus.y + part * (middle.y - move.focus.y),
      };
    }
    // The focus was eased separately from the zoom, so it is fitted again to the zoom that is
    // about to be set.
    this.#focus = clampFocus(view, this.#focus, this.#zoom);
    this.#camera.setZoom(this.#zoom).centerOn(this.#focus.x, this.#focus.y);
  }
}
