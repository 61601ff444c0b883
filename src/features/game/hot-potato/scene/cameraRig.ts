import { type Camera, MathUtils, PerspectiveCamera, Vector3 } from 'three';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import {
  getHotPotatoFuseStart,
  getHotPotatoIntroPhase,
  hotPotatoFlyInMs,
  hotPotatoIntroMs,
} from '../fuse.ts';
import type { GroundPoint } from '../ring.ts';
import { easeInOutCubic } from './easing.ts';

const startAngle = 0.35 * Math.PI;
const far = { radius: 22, height: 14 };
const near = { radius: 7, height: 4 };
/** A narrower picture would cut off the sides of the ring: the camera then stays further away. */
const leastAspect = 0.5;
const centre = new Vector3(0, 0.9, 0);
/** Radians in a second. */
const orbitSpeed = 0.1;
const winnerShotMs = 1800;

interface WinnerShot {
  startedAt: number;
  position: Vector3;
  look: Vector3;
}

/** Place of the camera before the match. */
export const cameraStart = new Vector3(
  far.radius * Math.cos(startAngle),
  far.height,
  far.radius * Math.sin(startAngle),
);

/** Flies in to the players, circles round them, and goes to the winner. It outlives the scene, which may be rebuilt. */
export class CameraRig {
  #angle: number | null = null;
  readonly #position = cameraStart.clone();
  readonly #look = centre.clone();
  #winnerShot: WinnerShot | null = null;

  /** `gameNow` is the game's clock in milliseconds, `now` is `performance.now()`. */
  step(
    camera: Camera,
    state: HotPotatoState,
    winner: GroundPoint | null,
    seconds: number,
    gameNow: number,
    now: number,
  ) {
    const away = camera instanceof PerspectiveCamera ? Math.max(1, leastAspect / camera.aspect) : 1;
    const [radius, height] = [near.radius * away, near.height * away];
    if (winner) {
      this.#flyToWinner(winner, now);
    } else {
      this.#winnerShot = null;
      this.#look.copy(centre);
      if (getHotPotatoIntroPhase(state, gameNow).introActive) {
        this.#angle = null;
        const left = (getHotPotatoFuseStart(state) ?? 0) - gameNow;
        const share = easeInOutCubic(MathUtils.clamp((hotPotatoIntroMs - left) / hotPotatoFlyInMs, 0, 1));
        const { lerp } = MathUtils;
        this.#circle(startAngle, lerp(far.radius, radius, share), lerp(far.height, height, share));
      } else {
        this.#angle = (this.#angle ?? startAngle) + orbitSpeed * seconds;
        this.#circle(this.#angle, radius, height);
      }
    }
    camera.position.copy(this.#position);
    camera.lookAt(this.#look);
    camera.updateMatrixWorld();
  }

  #circle(angle: number, radius: number, height: number) {
    this.#position.set(radius * Math.cos(angle), height, radius * Math.sin(angle));
  }

  #flyToWinner({ x, z }: GroundPoint, now: number) {
    this.#winnerShot ??= { startedAt: now, position: this.#position.clone(), look: this.#look.clone() };
    const { startedAt, position, look } = this.#winnerShot;
    const share = easeInOutCubic(Math.min(1, (now - startedAt) / winnerShotMs));
    const distance = Math.hypot(x, z) || 1;
    const inwards = 1 - 2.4 / distance;
    this.#position.set(x * inwards, 2.35, z * inwards).lerp(position, 1 - share);
    this.#look.set(x, 1.15, z).lerp(look, 1 - share);
  }
}
