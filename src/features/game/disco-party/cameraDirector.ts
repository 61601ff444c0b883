/*
 * Flies a camera through a fixed, endless round of shots and nudges it closer on beats. Each shot
 * has two phases, a move from wherever the camera was and then a hold, and one call of step per
 * frame advances the current phase. The results are the public fields, which a caller reads after
 * the step. Both phases compute the position anew from fixed points, so sway and beats never add
 * up over time.
 */
import { Vector3 } from 'three';
import { damp } from '#board-kit/damping.ts';
import { applyEasing, type Easing } from './easing.ts';

type Point = readonly [x: number, y: number, z: number];

interface CameraShot {
  position: Point;
  look: Point;
  /** Degrees. */
  fov: number;
  /** Seconds, in the shot's own time. */
  move: number;
  /**
   * The real length is move plus hold divided by timeScale: 1.8 and 1.1 at 0.38 last about 7.6
   * seconds.
   */
  hold: number;
  /** Below 1 the shot is in slow motion. */
  timeScale: number;
  easing: Easing;
}

const shot = (
  position: Point,
  look: Point,
  fov: number,
  move: number,
  hold: number,
  timeScale: number,
  easing: Easing,
): CameraShot => ({ position, look, fov, move, hold, timeScale, easing });

export const discoCameraShots: readonly CameraShot[] = [
  shot([1.55, 1.42, 5.35], [-0.2, 1.02, -0.15], 46, 1.15, 0.55, 1, 'inOutCubic'),
  shot([-1.65, 1.55, 5.15], [0.25, 1.05, -0.2], 47, 0.95, 0.4, 1, 'inOutQuint'),
  shot([0.15, 1.35, 4.55], [0, 1.08, -0.25], 42, 1.8, 1.1, 0.38, 'inOutSine'),
  shot([1.85, 1.65, 5.7], [-0.35, 0.98, -0.1], 50, 0.85, 0.35, 1, 'outBack'),
  shot([-1.9, 1.38, 5.4], [0.4, 1.1, -0.18], 45, 0.9, 0.45, 1, 'inOutExpo'),
  shot([-0.9, 1.7, 6.05], [0.15, 0.95, -0.3], 49, 2.1, 0.9, 0.42, 'inOutCubic'),
  shot([1.2, 1.3, 4.85], [-0.1, 1.12, -0.2], 43, 1, 0.5, 1, 'inOutQuint'),
  shot([0.35, 1.5, 5.5], [0, 1, -0.2], 48, 1.6, 0.7, 0.5, 'inOutSine'),
];

/** Shots that look at least that far aside show an end of a row that is too long for the screen. */
const leastAside = 0.2;
/**
 * A look at x = -0.2 counts as the left end, 0.25 as the right one and 0.15 as neither.
 */
const endOf = ({ look: [x] }: CameraShot) => (Math.abs(x) < leastAside ? 0 : Math.sign(x));
const endRate = 4;

/** Moves the camera from shot to shot; beats push it towards the dancers. */
export class CameraDirector {
  readonly position = new Vector3(0, 1.45, 5.6);
  readonly look = new Vector3(0, 1, -0.2);
  fov = 48;
  /** -1 while it shows the row's left end, 1 for the right one, 0 for neither. */
  end = 0;
  shotIndex = 0;

  /**
   * Clones, because the move changes position and look while it still needs its starting point.
   * Fields are set in order, so this one must stay below those it reads.
   */
  readonly #from = { position: this.position.clone(), look: this.look.clone(), fov: this.fov };
  readonly #shotPosition = new Vector3();
  readonly #shotLook = new Vector3();
  #isHolding = false;
  #clock = 0;
  #hit = 0;

  /** `seconds` since the last frame, `now` in seconds on any steady clock, `hit` the music's latest beat. */
  step(seconds: number, now: number, hit: number) {
    const current = this.#current;
    // At 60 frames a second this closes a fifth of the gap. The limit of 1 keeps a long frame from
    // overshooting.
    this.#hit += (hit - this.#hit) * Math.min(1, 12 * seconds);
    // Only the shot's clock slows down; beats and the row's end keep to real time.
    this.#clock += seconds * current.timeScale;
    this.end = damp(this.end, endOf(current), endRate, seconds);
    this.#shotPosition.set(...current.position);
    this.#shotLook.set(...current.look);
    if (this.#isHolding) this.#hold(current);
    else this.#move(current, now);
  }

  get #current(): CameraShot {
    const current = discoCameraShots[this.shotIndex];
    if (!current) throw new Error(`There is no shot ${this.shotIndex}`);
    return current;
  }

  #move({ easing, fov, move }: CameraShot, now: number) {
    const { position, look } = this;
    // The lower bound of 0.05 avoids a division by zero for a shot without a move.
    const part = Math.min(1, this.#clock / Math.max(0.05, move));
    const way = applyEasing(easing, part);
    position.lerpVectors(this.#from.position, this.#shotPosition, way);
    look.lerpVectors(this.#from.look, this.#shotLook, way);
    // Is 0 at the start and the end of the move, so the drift blends into the phases around it.
    const sway = Math.sin(part * Math.PI);
    const punch = 0.12 * this.#hit;
    position.x += 0.04 * Math.sin(1.7 * now) * sway;
    position.y += 0.025 * Math.cos(1.3 * now) * sway + 0.06 * punch;
    position.z -= 0.2 * punch;
    look.y += 0.02 * Math.sin(1.1 * now) * sway;
    this.fov = this.#from.fov + (fov - this.#from.fov) * way - 2.5 * punch;
    if (part < 1) return;
    // Removes what is left of the beat's push, so that the hold starts exactly at the shot.
    position.copy(this.#shotPosition);
    look.copy(this.#shotLook);
    this.#isHolding = true;
    this.#clock = 0;
  }

  #hold({ fov, hold }: CameraShot) {
    const { position, look } = this;
    const time = this.#clock;
    const breath = applyEasing('inOutSine', (Math.sin(2.2 * time) + 1) / 2);
    const punch = 0.1 * this.#hit;
    position.copy(this.#shotPosition);
    position.x += 0.06 * Math.sin(1.4 * time) * breath;
    position.y += 0.04 * Math.cos(1.1 * time) * breath + 0.05 * punch;
    position.z += 0.05 * Math.sin(0.9 * time) * breath - 0.15 * punch;
    look.copy(this.#shotLook);
    look.x += 0.03 * Math.sin(1.05 * time) * breath;
    // Breath runs from 0 to 1, so the field of view varies by 0.6 degrees to either side.
    this.fov = fov + (breath - 0.5) * 1.2 - 2 * punch;
    if (time < hold) return;
    this.shotIndex = (this.shotIndex + 1) % discoCameraShots.length;
    // The next move starts from the camera's actual place, with breath and beat included; starting
    // from the shot's own point would make it jump.
    this.#from.position.copy(position);
    this.#from.look.copy(look);
    this.#from.fov = this.fov;
    this.#isHolding = false;
    this.#clock = 0;
  }
}
