/*
 * Brings models from a URL, a file, the game or the built-in sample onto the stage. Asynchronous
 * loads pass through loadModelIntoViewer, which numbers them with fileState.loadCounter so that a
 * late result cannot replace a newer choice. The default character also supplies the game rig and
 * its clips, even if it was loaded in the background or overtaken. The page's controls go through
 * replaceModel, which asks before unsaved work is lost.
 */
import { type Material, Mesh, type Object3D } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { applyMaterialPatches } from '#board-kit/materials/applyMaterialPatches.ts';
import { mergeGalaxySkin } from '#board-kit/materials/galaxySkin.ts';
import { cloneMaterialWithPatch } from '#board-kit/materials/materialPatch.ts';
import { cloneModel } from '#board-kit/rig/cloneModel.ts';
import { buildAnimationButtons, playRestClip } from '../motion/playAnimation.ts';
import { controls } from '../page/controls.ts';
import { escapeHtml } from '../page/escapeHtml.ts';
import { setLoadingOverlay, setModelStatus, setStatusText } from '../page/statusBox.ts';
import { updateSaveButton } from '../saving/saveGameFile.ts';
import { hasUnsavedWork } from '../saving/unsavedWork.ts';
import { keepPose, resetBonesToRest } from '../skeleton/bonePose.ts';
import { frameModel } from '../stage/camera.ts';
import { fileState, viewerState } from '../state.ts';
import { fetchGameCharacter, type GameCharacter } from './gameCharacter.ts';
import { installModel } from './installModel.ts';
import { type Progress, readModelFrom } from './readModelFile.ts';
import { releaseModel } from './releaseModel.ts';
import { alignToGameRig, captureRestPose, computeBodyFrame } from './restPose.ts';
import { buildSampleCharacter } from './sampleCharacter.ts';

/**
 * Receives a progress callback, which a loader may ignore, as the one for game characters does.
 */
type ModelLoader = (onProgress: Progress) => Promise<GameCharacter>;

interface LoadOptions {
  /** The default character: its skeleton and clips animate all other models. */
  isGameModel?: boolean;
  /**
   * If not empty, the model is also installed as a game character and can take over the running
   * motion.
   */
  characterId?: string;
  /** False loads in the background, without showing the model. */
  activate?: boolean;
}

/** Gives the game rig its own materials, so that changes of the shown model do not affect it. */
function ownMaterials(root: Object3D) {
  // Meshes that shared a material share its copy too: two meshes with one material lead to one
  // clone, not two.
  const copies = new Map<Material, Material>();
  const copyOf = (material: Material) => {
    const copy = copies.get(material) ?? cloneMaterialWithPatch(material);
    copies.set(material, copy);
    return copy;
  };
  root.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    node.material = Array.isArray(node.material) ? node.material.map(copyOf) : copyOf(node.material);
  });
}

/** Aligns and frames the shown game character again, once the game rig to align it to has loaded. */
function fitShownCharacter() {
  const { model, sourceTransform } = viewerState;
  if (!model || !sourceTransform) return;
  // The current pose is set aside because captureRestPose reads the bones as they stand. It is put
  // back once the new rest pose is stored.
  const restorePose = keepPose();
  resetBonesToRest();
  // Position and scale return to the file's values, so framing starts from the same state as at
  // installation. alignToGameRig resets the rotation itself.
  model.position.copy(sourceTransform.position);
  model.scale.copy(sourceTransform.scale);
  alignToGameRig(model);
  frameModel(model, { preserveView: true });
  captureRestPose();
  viewerState.body = computeBodyFrame();
  restorePose();
}

/**
 * A current load is about to be installed, so only the rig is stored and installModel does the
 * rest. Otherwise another model may already be on stage, and it is adapted to the new rig here.
 */
function takeGameRig({ scene, animations }: GLTF, isCurrent: boolean) {
  const state = viewerState;
  // A background or overtaken load fills a gap but does not replace a rig that already has its
  // clips.
  if (!isCurrent && state.gameAnimations) return;
  if (state.gameRig) releaseModel(state.gameRig);
  // The loaded scene itself may go on stage, so the rig has to be a separate copy.
  state.gameRig = cloneModel(scene);
  if (isCurrent) ownMaterials(state.gameRig);
  state.gameAnimations = animations;
  state.gameAnimationsFailed = false;
  if (isCurrent) return;
  // The refit moves the model and replaces its rest pose, so it is done only for a game character
  // with no animation mode active.
  const isIdleCharacter = fileState.currentCharacterId !== '' && !state.animMode;
  if (isIdleCharacter) fitShownCharacter();
  buildAnimationButtons();
  if (isIdleCharacter) playRestClip();
}

/** Loads a model and shows it, unless a newer load has been started meanwhile. Failures end in the status box. */
async function loadModelIntoViewer(label: string, load: ModelLoader, options: LoadOptions = {}) {
  const { isGameModel = false, characterId = '', activate = true } = options;
  // A background load does not raise the counter and so does not overtake a visible one. If load A
  // holds token 4 and B raises the counter to 5, A is no longer current when it finishes, and only
  // B is installed.
  if (activate) fileState.loadCounter += 1;
  const token = fileState.loadCounter;
  const isCurrent = () => activate && token === fileState.loadCounter;
  if (activate) {
    controls.gameCharacter.value = characterId;
    setLoadingOverlay(true, `در حال بارگذاری ${label}…`);
    updateSaveButton();
  }
  try {
    const gltf = await load(({ loaded, total }) => {
      // The total is 0 when the size is unknown, and then no percentage is shown. 300 of 1200
      // bytes give 25%.
      if (total > 0 && isCurrent()) {
        setLoadingOverlay(true, `بارگذاری ${Math.round((loaded / total) * 100)}٪`);
      }
    });
    mergeGalaxySkin(gltf.scene);
    applyMaterialPatches(gltf.scene, true);
    // Stands before the check for a newer load, so an overtaken default character still delivers
    // its rig. It also precedes installModel, whose alignment needs that rig.
    if (isGameModel) takeGameRig(gltf, isCurrent());
    if (!isCurrent()) return;
    installModel(gltf, label, { gameCharacter: characterId !== '' });
    // installModel clears both fields along with the old model, so they can be set only
    // afterwards.
    fileState.currentCharacterId = characterId;
    fileState.gameFileRevision = gltf.gameFileRevision ?? '';
    setStatusText(
      controls.saveGameFileState,
      'تغییرات در فایل اصلی این کاراکتر ذخیره می‌شود؛ نسخۀ پشتیبان نیز ساخته خواهد شد.',
    );
  } catch (error) {
    // Matters only while no clips are there at all; the buttons are rebuilt to reflect the
    // failure.
    if (isGameModel && !viewerState.gameAnimations) {
      viewerState.gameAnimationsFailed = true;
      buildAnimationButtons();
    }
    console.error(error);
    if (!isCurrent()) return;
    // The selector was moved when loading began, so it returns to the recorded character.
    controls.gameCharacter.value = fileState.currentCharacterId;
    const reason = error instanceof Error ? error.message : String(error);
    setModelStatus(`<b>خطا در بارگذاری:</b> ${escapeHtml(reason)}`, 'err');
  } finally {
    // After a newer load has started, the overlay belongs to that load and must stay.
    if (isCurrent()) {
      setLoadingOverlay(false);
      updateSaveButton();
    }
  }
}

export const loadModelFromUrl = (address: string, label = address) =>
  loadModelIntoViewer(label, (onProgress) => readModelFrom(address, onProgress));

async function loadModelFromFile(file: File) {
  const address = URL.createObjectURL(file);
  await loadModelFromUrl(address, file.name);
  // The address must stay valid until loading is over. Load errors are handled inside the viewer,
  // so this line is reached after a failed load as well.
  URL.revokeObjectURL(address);
}

export function loadGameCharacter(id = 'default', activate = true) {
  const name = id === 'default' ? 'کاراکتر اصلی بازی' : (fileState.characterNames.get(id) ?? id);
  const options = { isGameModel: id === 'default', characterId: id, activate };
  return loadModelIntoViewer(name, () => fetchGameCharacter(id), options);
}

export const installSampleCharacter = () =>
  installModel(buildSampleCharacter(), 'sample_gta_character', { forceAutoSkin: true });

function showSampleCharacter() {
  // Makes any running load outdated, so it cannot replace the sample later. Such a load no longer
  // hides its overlay either, which is why that is done below.
  fileState.loadCounter += 1;
  fileState.currentCharacterId = '';
  controls.gameCharacter.value = '';
  setLoadingOverlay(false);
  installSampleCharacter();
}

/**
 * Upper and lower case are both accepted: "Hero.GLB" passes, "hero.fbx" does not.
 */
const isModelFile = ({ name }: File) => /\.(glb|gltf)$/i.test(name);

/** Another model takes the place of the shown one, with all that was changed on it. */
function replaceModel(load: () => void) {
  // Without unsaved work no question is asked. After a refusal the selector goes back to the
  // character it showed before.
  const isWanted = !hasUnsavedWork() || confirm('تغییرات ذخیره نشده از بین می‌رود. ادامه می‌دهید؟');
  if (isWanted) load();
  else controls.gameCharacter.value = fileState.currentCharacterId;
}

function wireDrop() {
  const mark = (isDragged: boolean) => controls.fileDrop.classList.toggle('dragover', isDragged);
  for (const type of ['dragenter', 'dragover', 'dragleave', 'drop'] as const) {
    document.addEventListener(type, (event) => {
      // Without this the browser would not allow a drop on the page, or would open the dropped
      // file itself.
      event.preventDefault();
      mark(type === 'dragenter' || type === 'dragover');
      const file = type === 'drop' ? event.dataTransfer?.files[0] : undefined;
      // Only the first dropped file is considered; other file types are ignored without a message.
      if (file && isModelFile(file)) replaceModel(() => loadModelFromFile(file));
    });
  }
}

export function wireLoading() {
  controls.fileInput.addEventListener('change', () => {
    const file = controls.fileInput.files?.[0];
    if (file) replaceModel(() => loadModelFromFile(file));
    // The same file can be chosen again after it was changed.
    controls.fileInput.value = '';
  });
  controls.loadUrl.addEventListener('click', () => {
    const address = controls.urlInput.value.trim();
    if (address) replaceModel(() => loadModelFromUrl(address));
  });
  controls.urlInput.addEventListener('keydown', ({ key }) => {
    if (key === 'Enter') controls.loadUrl.click();
  });
  wireDrop();
  controls.sampleModel.addEventListener('click', () => replaceModel(showSampleCharacter));
  controls.gameCharacter.addEventListener('change', () => {
    replaceModel(() => loadGameCharacter(controls.gameCharacter.value));
  });
}
