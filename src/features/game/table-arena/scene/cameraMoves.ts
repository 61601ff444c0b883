import { MathUtils, type PerspectiveCamera, type Quaternion, Vector3 } from 'three';
import { damp } from '#board-kit/damping.ts';
import type { TableArenaSeat } from '#rules/table-arena/state.ts';
import type { SeatedBones } from './seatedBody.ts';
import { type GroundPoint, tableArenaSeatPositions } from './seats.ts';

const { lerp, smoothstep } = MathUtils;

/** Reaches the target in the end, so that names over the players' heads come to rest. */
function approach(current: number, target: number, rate: number, seconds: number): number {
  const next = damp(current, target, rate, seconds);
  return Math.abs(target - next) < 0.001 ? target : next;
}

function setLens(camera: PerspectiveCamera, near: number, fov: number) {
  if (Math.abs(camera.fov - fov) <= 0.05 && camera.near === near) return;
  camera.fov = fov;
  camera.near = near;
  camera.updateProjectionMatrix();
}

export function lookFromAbove(camera: PerspectiveCamera) {
  setLens(camera, 0.12, 70);
  camera.position.set(0.45, 4.15, 3.85);
  camera.lookAt(0, 0.58, 0);
}

/** Across the table to the user himself, while he shoots at himself: from his own eyes he would see nothing of it. */
export function lookAtShooter(camera: PerspectiveCamera, { x, z }: GroundPoint) {
  setLens(camera, 0.1, 62);
  camera.position.set(-0.25 * x + 0.5 * z, 1.5, -0.25 * z - 0.5 * x);
  camera.lookAt(x, 1.12, z);
}

/** Where the user looks; the camera approaches these softly. */
export interface SeatTargets {
  inspectsTable: boolean;
  /** Seat of the player who acts, towards whom the user turns his head a little. */
  watched: GroundPoint | null;
  holdsGun: boolean;
  /** He shoots at the watched seat and turns to it at once, so that he sees the hit. */
  firesAtWatched: boolean;
  looksAtLoad: boolean;
  looksAtHeldGun: boolean;
}

const sideGlance = 0.42;
const shotGlance = 0.72;
/** Towards the right hand, at whose side the gun would leave an upright screen. */
const gunGlance = 0.12;

/** Radians to the right; on an upright screen the neighbours would not be visible otherwise. */
const glanceAt = (seat: GroundPoint, watched: GroundPoint, furthest: number) =>
  furthest * (seat.z * watched.x - seat.x * watched.z);

/** Whoever aims looks over his outstretched arm, which would fill the picture at the height of his eyes. */
const aimingRise = 0.28;
const aimingBack = 0.08;

/** A breathing character's head stays at least that far from the table's centre. */
const restingHead = 0.94;

/** The camera in the user's own seat. */
export class SeatView {
  /** How far the user has turned his head by dragging, in radians. */
  turn = 0;
  #inspect = 0;
  #aim = 0;
  #load = 0;
  #peek = 0;
  #glance = 0;
  readonly #target = new Vector3();
  readonly #other = new Vector3();

  step(
    camera: PerspectiveCamera,
    seat: GroundPoint,
    surfaceHeight: number,
    targets: SeatTargets,
    gun: Vector3,
    head: Vector3 | undefined,
    seconds: number,
  ) {
    const { inspectsTable, holdsGun, watched, firesAtWatched, looksAtLoad, looksAtHeldGun } = targets;
    this.#inspect = approach(this.#inspect, Number(inspectsTable), 7, seconds);
    this.#aim = approach(this.#aim, Number(holdsGun || firesAtWatched), 7, seconds);
    this.#load = approach(this.#load, Number(looksAtLoad), 7, seconds);
    this.#peek = approach(this.#peek, looksAtHeldGun ? 0.76 : 0, 7, seconds);
    this.#glance = approach(
      this.#glance,
      (watched ? glanceAt(seat, watched, firesAtWatched ? shotGlance : sideGlance) : 0) +
        (holdsGun ? gunGlance : 0),
      firesAtWatched ? 14 : 4,
      seconds,
    );
    const inspect = this.#inspect;
    const aim = this.#aim;
    const load = this.#load;

    const gunHeight = surfaceHeight + 0.06;
    // He bends forwards to take the gun; eyes that stayed behind would look into his sleeves.
    const bend = head ? Math.max(0, restingHead - (head.x * seat.x + head.z * seat.z)) : 0;
    const distance = 1.02 + 0.16 * inspect + aimingBack * aim - bend;
    const yaw = Math.atan2(-seat.x, seat.z) + (this.#glance + this.turn) * (1 - 0.35 * inspect);
    const far = 4 - 1.6 * inspect;
    const { position } = camera;
    position.set(seat.x * distance, 1.3 + 0.5 * inspect + aimingRise * aim - 0.3 * bend, seat.z * distance);
    const target = this.#target.set(
      (position.x + Math.sin(yaw) * far) * (1 - inspect),
      lerp(0.75, gunHeight + 0.28, inspect),
      (position.z - Math.cos(yaw) * far) * (1 - inspect),
    );
    target.lerp(gun, this.#peek);
    position.lerp(this.#other.set(seat.x * 0.8, gunHeight + 0.55, seat.z * 0.8), load);
    target.lerp(this.#other.set(0, gunHeight + 0.04, 0), load);
    setLens(camera, 0.1, lerp(lerp(90, 78, inspect), 50, load));
    camera.lookAt(target);
  }
}

/** The last look of the user: through the eyes of his dying character. */
export class DyingView {
  readonly #target = new Vector3();
  readonly #eye = new Vector3();
  readonly #ahead = new Vector3();
  #hasStarted = false;

  step(camera: PerspectiveCamera, bones: SeatedBones | undefined, seconds: number) {
    setLens(camera, 0.04, 88);
    if (!this.#hasStarted) camera.getWorldDirection(this.#target).add(camera.position);
    this.#hasStarted = true;
    if (!bones?.head) return;
    const step = 1 - Math.exp(-10 * seconds);
    camera.position.lerp(bones.head.localToWorld(this.#eye.set(0, 0.055, 0.1)), step);
    this.#target.lerp(bones.head.localToWorld(this.#ahead.set(0, -0.04, 1)), step);
    camera.lookAt(this.#target);
  }
}

const winnerMoveSeconds = 1;
/** His head sways, and must not leave an upright screen. */
const winnerFov = 62;

/** Flies to the winner. */
export class WinnerView {
  readonly #from: { position: Vector3; rotation: Quaternion; fov: number };
  readonly #position: Vector3;
  readonly #rotation: Quaternion;
  #seconds = 0;

  constructor(camera: PerspectiveCamera, seat: TableArenaSeat) {
    this.#from = { position: camera.position.clone(), rotation: camera.quaternion.clone(), fov: camera.fov };
    const { x, z } = tableArenaSeatPositions[seat];
    this.#position = new Vector3(-0.5 * x - 0.4 * z, 1.6, -0.5 * z + 0.4 * x);
    const goal = camera.clone();
    goal.position.copy(this.#position);
    goal.lookAt(x, 1.15, z);
    this.#rotation = goal.quaternion;
  }

  step(camera: PerspectiveCamera, seconds: number) {
    this.#seconds += seconds;
    const share = smoothstep(this.#seconds, 0, winnerMoveSeconds);
    camera.position.lerpVectors(this.#from.position, this.#position, share);
    camera.position.y += 0.5 * Math.sin(Math.PI * share);
    camera.quaternion.slerpQuaternions(this.#from.rotation, this.#rotation, share);
    setLens(camera, 0.1, lerp(this.#from.fov, winnerFov, share));
  }
}
