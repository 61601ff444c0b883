/*
 * Tells clicks on the stage from drags and passes them on. A press stores its place, and the
 * release decides in a fixed order: the weight tool comes first, then the rig preview swallows the
 * click, then a turn with the gizmo does, and only what remains picks a bone. Picking casts a ray
 * at the joints of the skeleton overlay and hands the result to the bone selection.
 */
import { Raycaster, Vector2 } from 'three';
import { controls } from '../page/controls.ts';
import { activeCamera, gizmo, orbit, placeOnStage } from '../stage/stage.ts';
import { viewerState } from '../state.ts';
import { clickVertexWeight } from '../weights/weightEditing.ts';
import { selectBone } from './boneSelection.ts';

/** A pointer that moves farther between press and release drags the view. */
const clickPixels = 4;

const raycaster = new Raycaster();

/**
 * Null between gestures, so a release whose press was not on the stage is ignored.
 */
let press: { x: number; y: number } | null = null;
/**
 * Set by a gizmo drag, so that the release ending it does not pick or deselect a bone.
 */
let hasTurnedBone = false;

/** Selects the bone whose joint is under the pointer; a click on anything else deselects. */
function pickBone(event: PointerEvent) {
  const { jointMeshes } = viewerState;
  // With the skeleton hidden a click leaves the selection as it is.
  if (jointMeshes.length === 0 || !controls.showSkeleton.checked) return;
  const { clientWidth, clientHeight } = controls.stage;
  const { x, y } = placeOnStage(event);
  // The raycaster wants -1 to 1 with y upwards: on a stage of 800 by 600 the place (200, 150)
  // becomes (-0.5, 0.5).
  const place = new Vector2((x / clientWidth) * 2 - 1, 1 - (y / clientHeight) * 2);
  raycaster.setFromCamera(place, activeCamera());
  // Hits are sorted by distance, so the first is the joint nearest to the camera. Bone shapes are
  // not tested.
  const [hit] = raycaster.intersectObjects(
    jointMeshes.map(({ joint }) => joint),
    false,
  );
  const picked = jointMeshes.find(({ joint }) => joint === hit?.object);
  if (picked) selectBone(picked.bone);
  else if (viewerState.selectedBone) selectBone(null);
}

function release(event: PointerEvent) {
  if (!press) return;
  const isClick =
    event.button === 0 && Math.hypot(event.clientX - press.x, event.clientY - press.y) <= clickPixels;
  press = null;
  if (controls.weightTool.checked) {
    if (isClick) clickVertexWeight(event);
  } else if (viewerState.rigPreview) {
    // The preview's skeleton cannot be edited.
  } else if (hasTurnedBone || gizmo.axis !== null) {
    // The drag is used up here, and the next click picks again.
    hasTurnedBone = false;
  } else if (isClick) {
    pickBone(event);
  }
}

/** Selects the bone whose joint is clicked. */
export function wireBonePicking() {
  const { stage } = controls;
  stage.addEventListener('pointerdown', ({ clientX, clientY }) => {
    press = { x: clientX, y: clientY };
    // Drops a mark left by a gesture that ended without using it up. Over a gizmo handle it stays,
    // since the gizmo may have begun its drag on this same press.
    if (gizmo.axis === null) hasTurnedBone = false;
  });
  stage.addEventListener('pointerup', release);
  stage.addEventListener('pointercancel', () => {
    press = null;
  });
  gizmo.addEventListener('dragging-changed', ({ value }) => {
    // Otherwise the same drag would turn the view as well as the bone.
    orbit.enabled = !value;
    if (value) hasTurnedBone = true;
  });
}
