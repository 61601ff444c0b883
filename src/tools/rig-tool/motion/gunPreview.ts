/*
 * Shows a gun model in the character's hand while one of the listed clips is the current
 * animation. `updateGunPreview` looks up the anchor node, copies its world matrix to the gun and
 * requests the model the first time it is to be seen.
 */
import { Group } from 'three';
import { tableArenaGunModelUrl } from '#board-kit/rig/skinModels.ts';
import { readMediaModel } from '../loading/gameCharacter.ts';
import { controls } from '../page/controls.ts';
import { scene } from '../stage/stage.ts';
import { viewerState } from '../state.ts';

const gunPreviewClips = ['PickUpGun', 'PutDownGun', 'PeekShell', 'ShootSelf'];
/** Node in the default character's hand. */
const gunAnchorName = 'TableArenaGunPreview';

const gun = new Group();
// The matrix is written directly; with automatic updates three.js would rebuild it from the unused
// position and rotation.
gun.matrixAutoUpdate = false;
gun.visible = false;
scene.add(gun);
let isRequested = false;

async function loadGun() {
  // Set before the wait, so that further updates do not start a second load. It stays set after a
  // failure, so the load is not repeated.
  isRequested = true;
  try {
    gun.add((await readMediaModel(tableArenaGunModelUrl)).scene);
  } catch {
    console.warn('Table arena gun preview could not be loaded.');
  }
}

function findAnchor() {
  const { animMode, rigPreview, clipMixer, model } = viewerState;
  if (!animMode || typeof animMode === 'string' || !gunPreviewClips.includes(animMode.name)) return undefined;
  const character = rigPreview?.root ?? (clipMixer && model);
  return character?.getObjectByName(gunAnchorName);
}

/** Shows the gun in the hand while one of its clips plays. */
export function updateGunPreview() {
  const anchor = findAnchor();
  gun.visible = anchor !== undefined && controls.showMesh.checked;
  if (!anchor || !gun.visible) return;
  if (!isRequested) void loadGun();
  anchor.updateWorldMatrix(true, false);
  gun.matrix.copy(anchor.matrixWorld);
  gun.matrixWorldNeedsUpdate = true;
}
