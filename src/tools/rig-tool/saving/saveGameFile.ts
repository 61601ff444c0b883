/*
 * Saves the shown model into the game's file through the development server. A click ends any
 * brush stroke, builds and encodes the save scene, and sends it together with the revision that
 * the page holds. A successful answer brings the revision for the next save. The shared fileState
 * decides whether the button is shown and enabled, and its saveInProgress flag keeps a second save
 * from starting while one runs.
 */
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { stopAnimation } from '../motion/stopAnimation.ts';
import { controls } from '../page/controls.ts';
import { isLoadingShown, setStatusText } from '../page/statusBox.ts';
import { fileState, viewerState } from '../state.ts';
import { endBrushStroke } from '../weights/brush.ts';
import { encodeGlb, glbType } from './encodeGlb.ts';
import { buildSaveScene } from './saveScene.ts';
import { countChanges, markSaved } from './unsavedWork.ts';

/** Offered by the development server only. */
export const gameFilesEndpoint = '/__model-viewer/game-files';

export function updateSaveButton() {
  const { currentCharacterId, gameFileRevision, saveInProgress } = fileState;
  const isGameCharacter = currentCharacterId === 'default' || tableArenaSkinIds.includes(currentCharacterId);
  controls.saveGameFile.classList.toggle('hidden', !isGameCharacter);
  controls.saveGameFileState.classList.toggle('hidden', !isGameCharacter);
  // For a game character without a revision the button stays visible but disabled, and the text
  // set below says why.
  controls.saveGameFile.disabled =
    saveInProgress || !isGameCharacter || !gameFileRevision || isLoadingShown();
  if (isGameCharacter && !gameFileRevision && !saveInProgress) {
    setStatusText(controls.saveGameFileState, 'ذخیرۀ مستقیم فایل بازی فقط در اجرای محلی پروژه در دسترس است.');
  }
}

interface GameCharacterSaveResult {
  file?: string;
  backup?: string;
  revision?: string;
  error?: string;
}

async function sendModel(id: string, revision: string, model: Blob): Promise<GameCharacterSaveResult> {
  // If-Match names the revision that this save is based on, so the server can refuse it when the
  // file has changed since.
  const answer = await fetch(`${gameFilesEndpoint}/${id}`, {
    method: 'PUT',
    headers: { 'Content-Type': glbType, 'If-Match': revision },
    body: model,
  });
  // The body is read before the status is checked, because a failed answer can carry its reason
  // there.
  const result: GameCharacterSaveResult = await answer.json();
  if (!answer.ok) throw new Error(result.error || 'ذخیرۀ فایل انجام نشد.');
  return result;
}

async function saveGameCharacterFile() {
  const { model } = viewerState;
  // Read once at the click, so the id and the revision still belong to this model if the page
  // switches during encoding.
  const { saveInProgress, gameFileRevision, currentCharacterId } = fileState;
  if (saveInProgress || !gameFileRevision || !currentCharacterId || !model || isLoadingShown()) return;
  // Comes before the changes are counted and the scene is copied, so neither happens in the middle
  // of a stroke.
  endBrushStroke();
  if (viewerState.rigPreview) stopAnimation(true);
  const isStillShown = () => viewerState.model === model;
  fileState.saveInProgress = true;
  updateSaveButton();
  setStatusText(controls.saveGameFileState, 'در حال ذخیره در فایل بازی…');
  const changes = countChanges();
  try {
    const { root, animations } = buildSaveScene(viewerState);
    const file = await encodeGlb(root, animations);
    const saved = await sendModel(currentCharacterId, gameFileRevision, file);
    // Once another model is shown, fileState and the status belong to that one and must not get
    // this save's results.
    if (!isStillShown()) return;
    markSaved(changes);
    fileState.gameFileRevision = saved.revision ?? '';
    setStatusText(
      controls.saveGameFileState,
      `ذخیره شد: ${saved.file} — نسخۀ پشتیبان: ${saved.backup}`,
      'ok',
    );
  } catch (error) {
    console.error(error);
    if (!isStillShown()) return;
    const reason = error instanceof Error ? error.message : String(error);
    setStatusText(controls.saveGameFileState, `خطا در ذخیره: ${reason}`, 'err');
  } finally {
    // Runs whichever model is shown: the flag is shared by the page and would block later saves if
    // it stayed set.
    fileState.saveInProgress = false;
    updateSaveButton();
  }
}

export function wireSaving() {
  controls.saveGameFile.addEventListener('click', () => void saveGameCharacterFile());
}
