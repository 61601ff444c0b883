import { FileLoader, LoaderUtils } from 'three';
import { DRACO_GLTF_CONFIG, DRACOLoader } from 'three/addons/loaders/DRACOLoader.js';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

/** Decoder of compressed meshes, which is part of this site. */
const meshDecoderPath = DRACO_GLTF_CONFIG;

const gltfLoader = new GLTFLoader().setDRACOLoader(new DRACOLoader().setDecoderPath(meshDecoderPath));

export type Progress = (event: ProgressEvent) => void;

const binaryMagic = 0x46546c67;

/** Says what is wrong with a file that is no readable model; null for one that can be tried. */
function findFileFault(bytes: ArrayBuffer): string | null {
  const view = new DataView(bytes);
  if (bytes.byteLength === 0) return 'فایل خالی است.';
  if (bytes.byteLength >= 12 && view.getUint32(0, true) === binaryMagic) {
    if (view.getUint32(4, true) !== 2) return 'این فایل GLB نسخه‌ی ۲ نیست.';
    return view.getUint32(8, true) > bytes.byteLength ? 'فایل GLB ناقص است و تا آخر ذخیره نشده.' : null;
  }
  let document: unknown;
  try {
    document = JSON.parse(new TextDecoder().decode(bytes));
  } catch {
    return 'این فایل GLB یا glTF نیست.';
  }
  const isModel = typeof document === 'object' && document !== null && 'asset' in document;
  return isModel ? null : 'این فایل GLB یا glTF نیست.';
}

export async function parseModel(bytes: ArrayBuffer, folder = ''): Promise<GLTF> {
  const fault = findFileFault(bytes);
  if (fault) throw new Error(fault);
  const gltf = await gltfLoader.parseAsync(bytes, folder);
  if (!gltf.scene) throw new Error('این فایل صحنه‌ای برای نمایش ندارد.');
  return gltf;
}

async function download(address: string, onProgress: Progress): Promise<ArrayBuffer> {
  try {
    const bytes = await new FileLoader().setResponseType('arraybuffer').loadAsync(address, onProgress);
    return bytes as ArrayBuffer;
  } catch (error) {
    const status = error instanceof Error && 'response' in error ? (error.response as Response).status : 0;
    throw new Error(
      status
        ? `فایل از این آدرس دریافت نشد (${status}).`
        : 'این آدرس پاسخ نداد یا اجازه‌ی خواندن فایل را به این صفحه نمی‌دهد.',
      { cause: error },
    );
  }
}

export const readModelFrom = async (address: string, onProgress: Progress): Promise<GLTF> =>
  parseModel(await download(address, onProgress), LoaderUtils.extractUrlBase(address));
