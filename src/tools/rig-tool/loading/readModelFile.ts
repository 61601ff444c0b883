/*
 * Turns bytes or an address into a parsed glTF model, or throws an error with a message for the
 * user. The bytes are checked before parsing, so common faults get a clear reason instead of a
 * parser error. After parsing, the scene must have content and its meshes must pass
 * findModelFault.
 */
import { FileLoader, LoaderUtils } from 'three';
import { DRACO_GLTF_CONFIG, DRACOLoader } from 'three/addons/loaders/DRACOLoader.js';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { findModelFault } from './findModelFault.ts';

/** Decoder of compressed meshes, which is part of this site. */
const meshDecoderPath = DRACO_GLTF_CONFIG;

const gltfLoader = new GLTFLoader().setDRACOLoader(new DRACOLoader().setDecoderPath(meshDecoderPath));

export type Progress = (event: ProgressEvent) => void;

const binaryMagic = 0x46546c67;

/** Extensions that need a decoder which this page does not have. */
const unreadableExtensions = [
  'EXT_meshopt_compression',
  'KHR_meshopt_compression',
  'KHR_texture_basisu',
] as const;

interface FileSummary {
  asset?: { version?: string };
  extensionsRequired?: string[];
  buffers?: { uri?: string }[];
}

function readSummary(bytes: ArrayBuffer): FileSummary | null {
  const view = new DataView(bytes);
  // A GLB file starts with a 12-byte header and the 8-byte head of its JSON chunk, so the JSON
  // begins at byte 20. Shorter files are tried as plain text.
  const isBinary = bytes.byteLength >= 20 && view.getUint32(0, true) === binaryMagic;
  // The chunk length stands at byte 12: a length of 1000 selects bytes 20 to 1019. A length beyond
  // the end is cut to what is there.
  const json = isBinary ? new Uint8Array(bytes, 20).subarray(0, view.getUint32(12, true)) : bytes;
  try {
    const document: FileSummary | null = JSON.parse(new TextDecoder().decode(json));
    // Valid JSON without an asset entry is not glTF, and is treated like unreadable text.
    return document?.asset ? document : null;
  } catch {
    return null;
  }
}

/** Checks a file before it is parsed; returns the reason for which it cannot be loaded, or null. */
function findFileFault(bytes: ArrayBuffer, isSingleFile: boolean): string | null {
  const view = new DataView(bytes);
  if (bytes.byteLength === 0) return 'فایل خالی است.';
  // The version and the total length lie within the first 12 bytes, so a shorter file skips these
  // checks and is judged by its JSON.
  if (bytes.byteLength >= 12 && view.getUint32(0, true) === binaryMagic) {
    if (view.getUint32(4, true) !== 2) return 'این فایل GLB نسخه‌ی ۲ نیست.';
    // A stated length of 5000 in a file of 4000 bytes means that the end is missing. Extra bytes
    // after the stated length are tolerated.
    if (view.getUint32(8, true) > bytes.byteLength) return 'فایل GLB ناقص است و تا آخر ذخیره نشده.';
  }
  const summary = readSummary(bytes);
  if (!summary) return 'این فایل GLB یا glTF نیست.';
  if (!summary.asset?.version?.startsWith('2')) return 'این فایل glTF نسخه‌ی ۲ نیست.';
  // Only required extensions count; a file that merely lists one as used can still be loaded.
  const unreadable = unreadableExtensions.find((name) => summary.extensionsRequired?.includes(name));
  if (unreadable) return `فشرده‌سازی ${unreadable} خوانده نمی‌شود؛ مدل را بدون آن ذخیره کنید.`;
  // Buffers with a data address are embedded, and those without an address need no other file. The
  // first remaining one is named in the message.
  const missing = summary.buffers?.find(({ uri }) => uri && !uri.startsWith('data:'))?.uri;
  return isSingleFile && missing
    ? `این مدل به فایل جداگانه‌ی «${missing}» نیاز دارد؛ آن را به شکل یک فایل GLB ذخیره کنید.`
    : null;
}

export async function parseModel(bytes: ArrayBuffer, folder = ''): Promise<GLTF> {
  // A file from the picker or a drop comes without the files beside it.
  const fault = findFileFault(bytes, folder.startsWith('blob:'));
  if (fault) throw new Error(fault);
  // The parser's own error is kept as the cause, and its text goes into the message.
  const gltf = await gltfLoader.parseAsync(bytes, folder).catch((cause: unknown) => {
    const reason = cause instanceof Error ? cause.message : String(cause);
    throw new Error(`محتوای فایل ناقص یا خراب است (${reason}).`, { cause });
  });
  if (!gltf.scene?.children.length) throw new Error('این فایل صحنه‌ای برای نمایش ندارد.');
  const modelFault = findModelFault(gltf.scene);
  if (modelFault) throw new Error(modelFault);
  return gltf;
}

async function download(address: string, onProgress: Progress): Promise<ArrayBuffer> {
  try {
    const bytes = await new FileLoader().setResponseType('arraybuffer').loadAsync(address, onProgress);
    return bytes as ArrayBuffer;
  } catch (error) {
    // three's loader attaches the response to HTTP errors. Other failures have none, and the
    // status 0 then selects the general message.
    const status = error instanceof Error && 'response' in error ? (error.response as Response).status : 0;
    throw new Error(
      status
        ? `فایل از این آدرس دریافت نشد (${status}).`
        : 'این آدرس پاسخ نداد یا اجازه‌ی خواندن فایل را به این صفحه نمی‌دهد.',
      { cause: error },
    );
  }
}

/**
 * The base keeps the start of the address, so a picked file's folder begins with "blob:", which
 * parseModel uses to recognise a single file.
 */
export const readModelFrom = async (address: string, onProgress: Progress): Promise<GLTF> =>
  parseModel(await download(address, onProgress), LoaderUtils.extractUrlBase(address));
