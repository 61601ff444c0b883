/*
 * Brings effects and pictures into the editor and writes an effect out as JSON. The work is
 * asynchronous, and isBusy or loadingKey in the shared store marks the wait until the result
 * enters through addDocument or addImageLayer. Pictures from chosen files must decode before
 * anything is added, so a bad one throws early and the entry point turns the error into a message.
 */
import type { EffectDocument } from '#board-kit/effects/effectDocument.ts';
import { parseEffectDocument } from '#board-kit/effects/readEffect.ts';
import { downloadJson } from '#ui/download.ts';
import { builtInEffects } from '../built-in/builtInEffects.ts';
import { addImageLayer, maxLayers } from './documentEdits.ts';
import { addDocument, currentDocument, editorStore, markSaved, openEffect, seekTo } from './editor.ts';

const { getState, setState } = editorStore;
const pictureTypes = ['image/png', 'image/jpeg', 'image/webp'];

export const importedPrefix = 'imported-';

/**
 * Image.decode rejects when the browser can't decode the data, which stops the caller before it
 * adds a document or layer.
 */
async function checkPicture(url: string) {
  const picture = new Image();
  picture.src = url;
  await picture.decode();
}

const readDataUrl = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });

async function importDocument(file: File) {
  const document = parseEffectDocument(await file.text());
  await Promise.all(Object.values(document.images).map(checkPicture));
  // The number is the count of documents held before this one, so with three the key is
  // imported-3. The effects panel finds these entries by the prefix.
  addDocument(`${importedPrefix}${Object.keys(getState().documents).length}`, document);
}

async function importPicture(file: File) {
  if (!pictureTypes.includes(file.type)) throw new Error('تصویر PNG، JPEG یا WebP انتخاب کن.');
  // The limit is tested before the file is read, so a full document costs no reading or decoding.
  if (currentDocument(getState()).layers.length >= maxLayers) {
    throw new Error('حداکثر ۱۲۸ لایه قابل استفاده است.');
  }
  const url = await readDataUrl(file);
  await checkPicture(url);
  addImageLayer(file.name, url);
}

/** Opens an effect file, or adds a picture as a layer. If it fails, only the message changes. */
export async function openFile(file: File, kind: 'json' | 'image') {
  setState({ isBusy: true, message: '' });
  seekTo(getState().ms);
  try {
    await (kind === 'json' ? importDocument(file) : importPicture(file));
  } catch (error) {
    setState({ message: error instanceof Error ? error.message : 'خواندن فایل ممکن نشد.' });
  } finally {
    setState({ isBusy: false });
  }
}

/** Shows an effect, which is loaded from the game's media when it is chosen for the first time. */
export async function chooseEffect(key: string) {
  // A document that is already held is reopened as it is, so edits made to it are not replaced by
  // a fresh load.
  if (Object.hasOwn(getState().documents, key)) return openEffect(key);
  const effect = builtInEffects.find((other) => other.key === key);
  if (!effect) return;
  setState({ loadingKey: key, message: '' });
  seekTo(getState().ms);
  try {
    addDocument(key, await effect.load());
  } catch (error) {
    console.warn('The effect could not be loaded.', error);
    setState({ message: 'دادهٔ این افکت از بازی بارگذاری نشد.' });
  } finally {
    setState({ loadingKey: null });
  }
}

/** Downloads the current document. */
export function exportEffectJson(document: EffectDocument) {
  downloadJson(document, `${document.id}.json`);
  markSaved(getState().currentKey, document);
}
