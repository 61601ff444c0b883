import { type Camera, OrthographicCamera, Vector3 } from 'three';
import { controls } from '../page/controls.ts';
import { isTypingTarget } from '../page/isTypingTarget.ts';
import { viewerState } from '../state.ts';
import { activeCamera, orbit } from './stage.ts';

const up = new Vector3(0, 1, 0);
const held = new Set<string>();

const moveKeyOf = ({ key, code }: KeyboardEvent): string | undefined =>
  /^Key([WASD])$/.exec(code)?.[1]?.toLowerCase() ?? /^[wasd]$/.exec(key.toLowerCase())?.[0];

/** The viewing direction along the ground; when looking straight down, the top of the screen. */
function groundDirection(camera: Camera): Vector3 {
  const direction = camera.getWorldDirection(new Vector3()).setY(0);
  if (direction.lengthSq() < 1e-6) direction.copy(up).applyQuaternion(camera.quaternion).setY(0);
  return direction.normalize();
}

/** Moves the view by the held keys. */
export function flyStep(seconds: number) {
  const forward = Number(held.has('w')) - Number(held.has('s'));
  const strafe = Number(held.has('d')) - Number(held.has('a'));
  if (forward === 0 && strafe === 0) return;
  const camera = activeCamera();
  const zoom = camera instanceof OrthographicCamera ? camera.zoom : 1;
  const length = (controls.moveSpeed.valueAsNumber * viewerState.modelHeight * seconds) / zoom;
  const direction = groundDirection(camera);
  const side = direction.clone().cross(up).normalize();
  const step = direction.multiplyScalar(forward * length).addScaledVector(side, strafe * length);
  camera.position.add(step);
  orbit.target.add(step);
}

export function wireFlight() {
  window.addEventListener('keydown', (event) => {
    const key = moveKeyOf(event);
    // While Ctrl or the command key is down, the release of another key may never be reported.
    if (!key || event.ctrlKey || event.metaKey || isTypingTarget(event.target)) return;
    event.preventDefault();
    held.add(key);
  });
  window.addEventListener('keyup', (event) => held.delete(moveKeyOf(event) ?? ''));
  window.addEventListener('blur', () => held.clear());
}
