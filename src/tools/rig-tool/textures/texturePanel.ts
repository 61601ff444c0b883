import type { Material } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';

export type LoadedModel = Pick<GLTF, 'scene' | 'animations'> & { parser?: GLTF['parser'] };

/** Lists the textures of a model; with null the panel is empty. */
export function listModelTextures(
  _gltf: LoadedModel | null,
  _materials: Iterable<Material | Material[]>,
  _onChange: () => void,
) {}
