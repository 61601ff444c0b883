import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { fetchMediaBytes } from '#media/assetManager.ts';
import { gameFilesEndpoint, updateSaveButton } from '../saving/saveGameFile.ts';
import { fileState } from '../state.ts';
import { parseModel } from './readModelFile.ts';

export type GameCharacter = GLTF & { gameFileRevision?: string };

async function listSaveableCharacters() {
  try {
    // A built site has no such address, and the browser would report an error.
    if (!import.meta.env.DEV) return;
    const answer = await fetch(gameFilesEndpoint, { cache: 'no-store' });
    if (!answer.ok) return;
    const { characters } = await answer.json();
    if (Array.isArray(characters)) fileState.saveableCharacterIds = characters;
  } catch {
    // Without the development server characters can be viewed, but not saved.
  } finally {
    updateSaveButton();
  }
}

let listRequest: Promise<void> | undefined;

/** Asks once which characters the development server reads and writes. */
export function devCharacterListRequest(): Promise<void> {
  listRequest ??= listSaveableCharacters();
  return listRequest;
}

/** Loads a model from the game's media. */
export async function readMediaModel(address: string): Promise<GLTF> {
  const bytes = await fetchMediaBytes(address);
  return parseModel(bytes.slice().buffer);
}

/** Loads a character from the project's own files if a development server offers them, else from the game's media. */
export async function fetchGameCharacter(id: string): Promise<GameCharacter> {
  await devCharacterListRequest();
  if (fileState.saveableCharacterIds.includes(id)) {
    const answer = await fetch(`${gameFilesEndpoint}/${id}`, { cache: 'no-store' });
    if (!answer.ok) throw new Error('بارگذاری فایل محلی کاراکتر انجام نشد.');
    const gltf = await parseModel(await answer.arrayBuffer());
    return Object.assign(gltf, { gameFileRevision: answer.headers.get('ETag') ?? '' });
  }
  return readMediaModel(id === 'default' ? defaultSkinModelUrl : skinModelUrl(id));
}
