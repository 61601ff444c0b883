/*
 * Starts the rig tool: fills the character list, connects the parts of the page, draws a frame and
 * then begins to load a model. The wiring comes before the loading, so the controls already
 * respond when a model arrives. The start option decides what is shown: the default character, the
 * built-in sample or a model from an address.
 */
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { listCatalogueItems } from '#rules/items.ts';
import { askBeforeLeaving } from '../askBeforeLeaving.ts';
import { wireNumberedOverlay } from './display/numberedOverlay.ts';
import { wireDisplay } from './display/refreshDisplay.ts';
import { devCharacterListRequest } from './loading/gameCharacter.ts';
import {
  installSampleCharacter,
  loadGameCharacter,
  loadModelFromUrl,
  wireLoading,
} from './loading/loadModel.ts';
import { wireAnimations } from './motion/playAnimation.ts';
import { controls } from './page/controls.ts';
import { startOptions } from './page/startOptions.ts';
import { wireExport } from './saving/exportGlb.ts';
import { wireSaving } from './saving/saveGameFile.ts';
import { hasUnsavedWork } from './saving/unsavedWork.ts';
import { wireBonePicking } from './skeleton/bonePicking.ts';
import { wireBoneSelection } from './skeleton/boneSelection.ts';
import { wireAutoSkin } from './skinning/autoSkin.ts';
import { resizeStage, wireCamera } from './stage/camera.ts';
import { renderFrame } from './stage/renderLoop.ts';
import { fileState } from './state.ts';
import { wireWeightEditing } from './weights/weightEditing.ts';
import './rigTool.css';

/**
 * Collects the names of all skins first, so that the second loop can label each id; an id without
 * a name shows itself.
 */
function listCharacters() {
  for (const { slot, assetKey, name } of listCatalogueItems('table_arena')) {
    if (slot === 'skin') fileState.characterNames.set(assetKey, name);
  }
  for (const id of tableArenaSkinIds) {
    controls.gameCharacter.add(new Option(fileState.characterNames.get(id) ?? id, id));
  }
}

listCharacters();
// Order matters: the Alt drag and the brush take pointer events before the bone picking.
wireCamera();
wireWeightEditing();
wireBonePicking();
wireBoneSelection();
wireAnimations();
wireAutoSkin();
wireDisplay();
wireNumberedOverlay();
wireExport();
wireSaving();
wireLoading();
askBeforeLeaving(hasUnsavedWork);
void devCharacterListRequest();
resizeStage();
renderFrame();

// Requested whatever the start option is; the second argument is true just when the option is
// empty. Nothing waits for it, so the branches below run while it is still loading.
void loadGameCharacter('default', startOptions.model === '');
if (startOptions.model === 'sample') {
  installSampleCharacter();
} else if (startOptions.model) {
  controls.urlInput.value = startOptions.model;
  void loadModelFromUrl(startOptions.model);
}
