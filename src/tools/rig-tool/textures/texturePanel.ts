/*
 * Fills the texture panel with one row per distinct image of the model and updates the count and
 * the empty message. The entries stay in module state so that the next call can dispose their
 * replacement textures before it builds a new list.
 */
import type { Material } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { controls } from '../page/controls.ts';
import { readTextureEntries, releaseReplacements, type TextureEntry } from './textureEntries.ts';
import { buildTextureRow, setTextureStatus } from './textureRow.ts';

export type LoadedModel = Pick<GLTF, 'scene' | 'animations'> & { parser?: GLTF['parser'] };

let entries: TextureEntry[] = [];

/** Lists the textures of a model; with null the panel is empty. */
export function listModelTextures(
  gltf: LoadedModel | null,
  materials: Iterable<Material | Material[]>,
  onChange: () => void,
) {
  entries.forEach(releaseReplacements);
  // A mesh may carry an array of materials, hence flat(). The set keeps a shared material from
  // adding its slots twice.
  entries = readTextureEntries(gltf?.parser, new Set([...materials].flat()));
  controls.textureList.replaceChildren(
    ...entries.map((entry) => buildTextureRow(entry, gltf?.parser, onChange)),
  );
  setTextureStatus('');
  controls.textureCount.textContent = entries.length.toLocaleString('fa-IR');
  controls.textureEmpty.classList.toggle('hidden', entries.length > 0);
  controls.textureEmpty.textContent = gltf
    ? 'این مدل تکسچر ندارد.'
    : 'بعد از بارگذاری مدل، تکسچرهای آن اینجا نمایش داده می‌شوند.';
}
