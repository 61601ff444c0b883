/*
 * Turns the camera in quarter steps when the pointer is dragged with Alt held. The pointer
 * handlers keep the drag and choose a goal through turnView; stepViewSnap then moves the camera
 * there, a part in each frame, and relies on an orbit update afterwards to aim it. Other camera
 * changes call stopViewSnap first, which leaves the camera where it is.
 */
import { MathUtils, Spherical, Vector3 } from 'three';
import { controls } from '../page/controls.ts';
import { activeCamera, orbit } from './stage.ts';
import { shortestTurn, turnView } from './turnView.ts';

const dragPixels = 48;
const snapSeconds = 0.22;

let drag: { id: number; x: number; y: number } | null = null;
let snap: { elapsed: number; phi: number; theta: number; turn: number; goal: Spherical } | null = null;

const cameraDirection = () =>
  new Spherical().setFromVector3(activeCamera().position.clone().sub(orbit.target));

export function stopViewSnap() {
  snap = null;
}

/** Turns the camera to the next axis-aligned view. */
function snapView(dx: number, dy: number) {
  const start = cameraDirection();
  // During a turn the next one starts from its goal: at -40 degrees on the way to -90, another
  // drag to the right leads to -180, not to -90 again.
  const goal = turnView(snap?.goal ?? start, dx, dy);
  const { phi, theta } = start;
  snap = { elapsed: 0, phi, theta, turn: shortestTurn(theta, goal.theta), goal };
}

/** Advances the turn to a view that was chosen by dragging with Alt held. */
export function stepViewSnap(seconds: number) {
  if (!snap) return;
  snap.elapsed += seconds;
  const { elapsed, phi, theta, turn, goal } = snap;
  // Smoothstep stops at 1, so a late last frame still lands on the goal.
  const part = MathUtils.smoothstep(elapsed, 0, snapSeconds);
  const camera = activeCamera();
  // Read anew in each frame, so that zooming during the turn is kept.
  const radius = camera.position.distanceTo(orbit.target);
  const direction = new Spherical(radius, MathUtils.lerp(phi, goal.phi, part), theta + turn * part);
  camera.position.copy(orbit.target).add(new Vector3().setFromSpherical(direction));
  if (elapsed >= snapSeconds) snap = null;
}

function startDrag(event: PointerEvent) {
  if (!event.altKey || event.button !== 0 || !event.isPrimary || !orbit.enabled) {
    stopViewSnap();
    return;
  }
  event.preventDefault();
  event.stopImmediatePropagation();
  drag = { id: event.pointerId, x: event.clientX, y: event.clientY };
  // Moves and the release still arrive here when the pointer leaves the canvas.
  controls.stage.setPointerCapture(event.pointerId);
  // An update without damping also stops the inertia of an earlier drag.
  orbit.enableDamping = false;
  orbit.update();
}

function moveDrag(event: PointerEvent) {
  if (event.pointerId !== drag?.id) return;
  event.stopImmediatePropagation();
  const dx = event.clientX - drag.x;
  const dy = event.clientY - drag.y;
  // Short moves add up, as the start point stays. Without Alt it follows the pointer, so pressing
  // Alt again causes no jump.
  if (event.altKey && Math.max(Math.abs(dx), Math.abs(dy)) < dragPixels) return;
  if (event.altKey) snapView(dx, dy);
  // The next 48 pixels count from here, so one long drag can make several turns.
  drag.x = event.clientX;
  drag.y = event.clientY;
}

function endDrag(event: PointerEvent) {
  // The loss of capture that follows a release finds no drag and ends here.
  if (event.pointerId !== drag?.id) return;
  event.stopImmediatePropagation();
  drag = null;
  orbit.enableDamping = true;
}

/** Listens before the orbit controls do, so that they leave these drags alone. */
export function wireViewSnap() {
  const { stage } = controls;
  stage.addEventListener('pointerdown', startDrag, true);
  stage.addEventListener('pointermove', moveDrag, true);
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    stage.addEventListener(type, endDrag, true);
  }
}
