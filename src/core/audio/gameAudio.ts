import { fetchMediaBytes, isGameAsset, resolveAssetUrl } from '#media/assetManager.ts';
import { unlockAudioContext } from '#media/audioUnlock.ts';
import {
  audibleVolume,
  createInlineAudio,
  createReplaceableSound,
  decodeSound,
  latestStartMs,
  playSoundBuffer,
  playSoundElement,
  type SoundHandle,
  warmUpAudio,
} from '#media/soundPlayback.ts';
import { isWavUrl, soundDataUrl } from '#media/soundSource.ts';

/** Sound files as loaded, and decoded. */
const files = new Map<string, Uint8Array<ArrayBuffer>>();
const buffers = new Map<string, AudioBuffer>();
const loads = new Map<string, Promise<void>>();
const decodings = new Map<string, Promise<void>>();
let context: AudioContext | null = null;
let isWarm = false;

/** The shared `AudioContext` of sounds and music; null where the platform has none. */
export function ensureGameAudioContext(): AudioContext | null {
  const Context = globalThis.window?.AudioContext;
  if (!Context) return null;
  if (!context || context.state === 'closed') context = new Context();
  return context;
}

async function decode(url: string) {
  const bytes = files.get(url);
  if (!context || !bytes || buffers.has(url)) return;
  let decoding = decodings.get(url);
  if (!decoding) {
    decoding = decodeSound(context, bytes).then((buffer) => {
      if (buffer) buffers.set(url, buffer);
      decodings.delete(url);
    });
    decodings.set(url, decoding);
  }
  await decoding;
}

async function download(url: string) {
  const bytes = await fetchMediaBytes(url);
  if (isWavUrl(url) && bytes.length >= 4 && String.fromCharCode(...bytes.subarray(0, 4)) !== 'RIFF') {
    throw new Error(`Invalid WAV payload for ${url}`);
  }
  files.set(url, bytes);
}

/** Never rejects: a failed sound is loaded again the next time it is needed. */
export function loadGameAudio(url: string): Promise<void> {
  if (files.has(url)) return decode(url);
  let load = loads.get(url);
  if (!load) {
    load = download(url)
      .then(() => decode(url))
      .catch(() => {})
      .finally(() => loads.delete(url));
    loads.set(url, load);
  }
  return load;
}

export async function preloadGameAudioUrls(
  urls: readonly string[],
  onProgress: (percent: number) => void = () => {},
): Promise<void> {
  const wanted = [...new Set(urls.filter(Boolean))];
  if (wanted.length === 0) return onProgress(100);
  let done = 0;
  onProgress(0);
  await Promise.all(
    wanted.map(async (url) => {
      await loadGameAudio(url);
      done += 1;
      onProgress(Math.round((done / wanted.length) * 100));
    }),
  );
}

export const getGameAudioBuffer = (url: string): AudioBuffer | null => buffers.get(url) ?? null;

/** Frees the decoded sounds and music of games, up to 26 MB for each piece; their files stay. */
export function releaseGameAudio() {
  for (const url of buffers.keys()) if (isGameAsset(url)) buffers.delete(url);
}

/** URL for a media element, which cannot read from a bundle. */
export function getGameAudioPlaybackUrl(url: string): string {
  const bytes = files.get(url);
  return bytes ? soundDataUrl(url, bytes) : resolveAssetUrl(url);
}

export const cloneCachedGameAudio = (url: string) => createInlineAudio(getGameAudioPlaybackUrl(url));

/**
 * Begins with a media element. The decoded sound replaces one that loops, which would leave a gap, and one that could not
 * begin.
 */
function playWhileDecoding(url: string, volume: number, loop: boolean, from: number): SoundHandle {
  const askedAt = performance.now();
  const begun = playSoundElement(getGameAudioPlaybackUrl(url), volume, loop, from);
  const sound = createReplaceableSound(begun, volume);
  loadGameAudio(url).then(() => {
    const output = context;
    const buffer = buffers.get(url);
    const isHeard = !begun.element.paused || begun.element.ended;
    if (sound.isStopped() || (isHeard && !loop)) return;
    if (!loop && performance.now() - askedAt > latestStartMs) {
      begun.element.dispatchEvent(new Event('ended'));
    } else if (output && buffer) {
      sound.replace((level) => playSoundBuffer(output, buffer, level, loop, begun.position()));
    }
  });
  return sound.handle;
}

/**
 * Plays the sound at once, from `from` seconds after its beginning; through a media element while it is not decoded.
 * Null when the volume is zero.
 */
export function playCachedGameAudio(url: string, volume: number, loop = false, from = 0): SoundHandle | null {
  const isAudible = volume > audibleVolume;
  const buffer = buffers.get(url);
  if (isAudible && buffer && context) return playSoundBuffer(context, buffer, volume, loop, from);
  if (isAudible) return playWhileDecoding(url, volume, loop, from);
  loadGameAudio(url);
  return null;
}

/** Call it in a user gesture: the browser then allows later sounds without one. */
export async function unlockGameAudioPlayback(warmUpUrl?: string): Promise<void> {
  if (!context) return;
  unlockAudioContext(context);
  if (isWarm) return;
  isWarm = true;
  if (warmUpUrl) await loadGameAudio(warmUpUrl);
  await Promise.all([...files.keys()].map(decode));
  const warmUpBuffer = buffers.get(warmUpUrl ?? '') ?? buffers.values().next().value;
  if (context) warmUpAudio(context, warmUpBuffer);
}
