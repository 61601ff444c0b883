import { useLoader } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import { Loader, TextureLoader } from 'three';
import { DRACO_GLTF_CONFIG, DRACOLoader } from 'three/addons/loaders/DRACOLoader.js';
import {
  type GLTF,
  GLTFLoader,
  type GLTFLoaderPlugin,
  type GLTFParser,
} from 'three/addons/loaders/GLTFLoader.js';
import { fetchMediaBytes } from '#media/assetManager.ts';
import { isIos } from '#media/platform.ts';
import { applyMaterialPatches } from '../materials/applyMaterialPatches.ts';
import { mergeGalaxySkin } from '../materials/galaxySkin.ts';
import { retainModel } from './modelMemory.ts';

/** iOS loses textures that were decoded with `createImageBitmap`. */
function usePlainTextures(parser: GLTFParser): GLTFLoaderPlugin {
  const textures = new TextureLoader(parser.options.manager);
  textures.setCrossOrigin(parser.options.crossOrigin);
  textures.setRequestHeader(parser.options.requestHeader);
  parser.textureLoader = textures;
  return { name: 'nuvaro-ios-texture-loader' };
}

/** Long enough for the suspended scene to receive the error. */
const failureKeptMs = 2000;
/** Timers of the errors that `useLoader` keeps like models, by asset key. */
const failures = new Map<string, ReturnType<typeof setTimeout>>();

function forgetFailure(key: string) {
  clearTimeout(failures.get(key));
  failures.delete(key);
  useLoader.clear(MediaGltfLoader, key);
}

/** How many views have asked for models that failed. */
let openings = 0;

/** For a view that opens: models that have just failed are loaded anew, and so are those that fail while they load. */
export function forgetFailedModels() {
  openings += 1;
  for (const key of failures.keys()) forgetFailure(key);
}

/** Loads a model by its asset key. */
export class MediaGltfLoader extends Loader<GLTF> {
  override async load(
    key: string,
    onLoad: (gltf: GLTF) => void,
    _onProgress?: (event: ProgressEvent) => void,
    onError?: (error: unknown) => void,
  ): Promise<void> {
    const openingsBefore = openings;
    try {
      const bytes = await fetchMediaBytes(key);
      const parser = new GLTFLoader(this.manager);
      parser.setDRACOLoader(dracoLoader);
      if (isIos()) parser.register(usePlainTextures);
      const gltf = await parser.parseAsync(bytes.buffer, '');
      mergeGalaxySkin(gltf.scene);
      applyMaterialPatches(gltf.scene);
      onLoad(gltf);
    } catch (error) {
      // A view that has opened in the meantime waits for this model too, and gets a download of its own.
      if (openings > openingsBefore) return this.load(key, onLoad, undefined, onError);
      onError?.(error);
      failures.set(
        key,
        setTimeout(() => forgetFailure(key), failureKeptMs),
      );
    }
  }
}

/** Shared, because each loader has its own workers. The decoder is downloaded with the first compressed model. */
const dracoLoader = new DRACOLoader().setDecoderPath(DRACO_GLTF_CONFIG);

export function preloadMediaGltfList(keys: readonly string[]) {
  for (const key of keys) useLoader.preload(MediaGltfLoader, key);
}

const useModel = (key: string): GLTF => useLoader(MediaGltfLoader, key);

/** Models by asset key; the component suspends until they are loaded. */
export function useMediaGltfList(keys: readonly string[]): GLTF[] {
  // Starts all downloads before the first `useLoader` call suspends; each model is cached under its own key.
  preloadMediaGltfList(keys);
  const models = keys.map(useModel);
  const held = useRef<GLTF[]>([]);
  if (models.length !== held.current.length || models.some((model, i) => model !== held.current[i])) {
    held.current = models;
  }
  const current = held.current;
  useEffect(() => {
    const releases = current.map(({ scene }) => retainModel(scene));
    return () => {
      for (const release of releases) release();
    };
  }, [current]);
  return current;
}

export function useMediaGltf(key: string): GLTF {
  const [model] = useMediaGltfList([key]);
  if (!model) throw new Error(`No model for ${key}`);
  return model;
}
