/*
 * Frames a model on the stage, switches between the perspective and the orthographic camera, and
 * fits the picture to the viewport. frameModel stores the scale and height in viewerState first,
 * because the orbit limits derive from that height and must hold before the view is reset. Both
 * cameras look at the same orbit target. A perspective view grows by coming closer and an
 * orthographic one by its zoom, so a switch converts one into the other.
 */
import { Box3, MathUtils, type Object3D, Vector3 } from 'three';
import { controls } from '../page/controls.ts';
import { isTypingTarget } from '../page/isTypingTarget.ts';
import { markSwitch } from '../page/markSwitch.ts';
import { wireReadout } from '../page/wireReadout.ts';
import { viewerState } from '../state.ts';
import { wireFlight } from './flight.ts';
import { activeCamera, gizmo, orbit, orthographicCamera, perspectiveCamera, renderer } from './stage.ts';
import { stopViewSnap, wireViewSnap } from './viewSnap.ts';

const stageHeight = 1.8;

const viewDistance = () => activeCamera().position.distanceTo(orbit.target);

/** The box around the posed meshes, or around the bones when there is no mesh. */
function boundsOf(model: Object3D): Box3 {
  // The measurement with exact vertices reads the bones' world matrices, so these have to be
  // current first.
  model.updateMatrixWorld(true);
  const box = new Box3().setFromObject(model, true);
  if (!box.isEmpty()) return box;
  const places = viewerState.bones.map((bone) => new Vector3().setFromMatrixPosition(bone.matrixWorld));
  // An empty box has an infinite min.y, which would ruin the model's position; a box of no size at
  // the origin does not.
  return places.length > 0 ? box.setFromPoints(places) : new Box3(new Vector3(), new Vector3());
}

function updateOrbitLimits() {
  orbit.minDistance = 0.2 * viewerState.modelHeight;
  orbit.maxDistance = 5 * viewerState.modelHeight;
}

/** Fits the orthographic frustum to what the perspective camera shows at a distance. */
function fitOrthoFrustum(distance: number) {
  const { clientWidth, clientHeight } = controls.viewport;
  // Half the visible height: 4 units away at 45 degrees it is 4 * tan(22.5°), about 1.66.
  const height = distance * Math.tan(MathUtils.degToRad(perspectiveCamera.fov / 2));
  const width = (height * clientWidth) / Math.max(clientHeight, 1);
  Object.assign(orthographicCamera, { left: -width, right: width, top: height, bottom: -height });
  orthographicCamera.updateProjectionMatrix();
}

function resetView() {
  // A turn still in progress would overwrite the new position in the next frame.
  stopViewSnap();
  orbit.target.set(0, 0.9, 0);
  activeCamera().position.set(2.2, 1.5, 3.2);
  if (activeCamera() === orthographicCamera) {
    orthographicCamera.zoom = 1;
    fitOrthoFrustum(viewDistance());
  }
  orbit.update();
}

/** Scales a model to the height of the stage, replacing its own scale, and places it on the ground. */
export function frameModel(model: Object3D, { preserveView = false } = {}) {
  const size = boundsOf(model).getSize(new Vector3());
  // The largest side counts, not the height: a model 3.6 wide and 1.8 tall gets scale 0.5 and a
  // modelHeight of 0.9. A size of zero is taken as 1.
  viewerState.modelScale = stageHeight / (Math.max(size.x, size.y, size.z) || 1);
  model.scale.setScalar(viewerState.modelScale);
  // Measured again, because the new scale moves the box as well.
  const box = boundsOf(model);
  const centre = box.getCenter(new Vector3());
  model.position.sub(centre.setY(box.min.y));
  model.updateMatrixWorld(true);
  viewerState.modelHeight = box.max.y - box.min.y || stageHeight;
  updateOrbitLimits();
  if (!preserveView) {
    resetView();
    return;
  }
  // Without wider limits the next orbit update would pull a kept camera into the new range: at
  // height 0.9 the maximum is 4.5, so a camera 6 away would jump.
  orbit.minDistance = Math.min(orbit.minDistance, viewDistance());
  orbit.maxDistance = Math.max(orbit.maxDistance, viewDistance());
}

/** Switches the camera and keeps the view. */
function setOrthographic(isOn: boolean) {
  stopViewSnap();
  const distance = viewDistance();
  const wasOn = activeCamera() === orthographicCamera;
  if (isOn && !wasOn) {
    orthographicCamera.position.copy(perspectiveCamera.position);
    orthographicCamera.quaternion.copy(perspectiveCamera.quaternion);
    orthographicCamera.zoom = 1;
    fitOrthoFrustum(distance);
  } else if (!isOn && wasOn) {
    const { minDistance, maxDistance, target } = orbit;
    const sight = orthographicCamera.position.clone().sub(target);
    // Zoom becomes distance: zoom 2 at 4 units away shows as much as a perspective camera 2 units
    // away.
    sight.setLength(MathUtils.clamp(distance / orthographicCamera.zoom, minDistance, maxDistance));
    perspectiveCamera.position.copy(target).add(sight);
    perspectiveCamera.quaternion.copy(orthographicCamera.quaternion);
  }
  orbit.object = isOn ? orthographicCamera : perspectiveCamera;
  gizmo.camera = orbit.object;
  // The keyboard shortcut comes here without touching the checkbox; setting it from code fires no
  // change event.
  controls.orthographic.checked = isOn;
  markSwitch(controls.orthographic);
  orbit.update();
}

/** Fits the picture to the size of the viewport. */
export function resizeStage() {
  const { clientWidth, clientHeight } = controls.viewport;
  // False leaves the canvas's CSS size to the page.
  renderer.setSize(clientWidth, clientHeight, false);
  perspectiveCamera.aspect = clientWidth / Math.max(clientHeight, 1);
  perspectiveCamera.updateProjectionMatrix();
  if (activeCamera() === orthographicCamera) fitOrthoFrustum(viewDistance());
}

export function wireCamera() {
  wireViewSnap();
  wireFlight();
  const { orthographic, zoomSpeed, zoomSpeedValue, moveSpeed, moveSpeedValue } = controls;
  orthographic.addEventListener('change', () => setOrthographic(orthographic.checked));
  zoomSpeed.addEventListener('input', () => {
    orbit.zoomSpeed = zoomSpeed.valueAsNumber;
  });
  wireReadout(zoomSpeed, zoomSpeedValue, 2);
  wireReadout(moveSpeed, moveSpeedValue, 1);
  window.addEventListener('keydown', ({ code, target, repeat, ctrlKey, metaKey }) => {
    // Key repeat is ignored, or holding the key would flip the camera back and forth.
    if ((code !== 'KeyO' && code !== 'Numpad5') || repeat || ctrlKey || metaKey) return;
    if (!isTypingTarget(target)) setOrthographic(!orthographic.checked);
  });
  window.addEventListener('resize', resizeStage);
}
