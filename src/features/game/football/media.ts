import { fetchMediaBytes, loadImageCanvas } from '#media/assetManager.ts';
import { unlockAudioContext } from '#media/audioUnlock.ts';
import { gameMediaFiles } from '#media/gameMediaFiles.generated.ts';
import { getMediaBase } from '#media/mediaBase.ts';
import { runLimited } from '#media/runLimited.ts';
import {
  audibleVolume,
  decodeSound,
  playSoundBuffer,
  playSoundElement,
  type SoundHandle,
  warmUpAudio,
} from '#media/soundPlayback.ts';
import { isSoundAssetUrl, soundDataUrl } from '#media/soundSource.ts';

const folder = 'src/features/game/football/';

/** Media URLs by path, such as "./download/Audio/sfx_goal.mp3". */
export const footballAssetUrls: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(gameMediaFiles)
    .filter(([source]) => source.startsWith(folder))
    .map(([source, name]) => [`./${source.slice(folder.length)}`, `${getMediaBase()}/${name}`]),
);

const allUrls = Object.values(footballAssetUrls);
const decodedSoundUrls = allUrls.filter((url) => isSoundAssetUrl(url) && !url.endsWith('.wav'));

/** The scene cannot be rendered without these. */
const requiredPictures = [
  'background',
  'goal-top2',
  'goal-bottom2',
  'ball-texture',
  'DISC-blue',
  'DISC-red',
  ...[1, 2, 3, 4].map((number) => `PITCH-00${number}`),
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9].map((number) => `DISC-00${number}`),
  'FX-effect-Goals/goal-explosion',
].map((name) => `./download/images/${name}.png`);

const images = new Map<string, HTMLCanvasElement>();
const soundBytes = new Map<string, Uint8Array<ArrayBuffer>>();
/** Null for a sound that cannot be decoded; it plays through an element. */
const soundBuffers = new Map<string, AudioBuffer | null>();
let audioContext: AudioContext | null = null;
let preload: Promise<void> | null = null;
let isPrimed = false;

export function footballAsset(path: string): string {
  const url = footballAssetUrls[path];
  if (!url) throw new Error(`Football download asset not found: ${path}`);
  return url;
}

export function getFootballAudioContext(): AudioContext | null {
  const Context = globalThis.window?.AudioContext;
  if (!audioContext && Context) audioContext = new Context();
  return audioContext;
}

async function loadFile(url: string) {
  if (isSoundAssetUrl(url)) {
    if (!soundBytes.has(url)) soundBytes.set(url, await fetchMediaBytes(url));
  } else if (!images.has(url)) {
    const canvas = await loadImageCanvas(url);
    if (canvas.width > 0 && canvas.height > 0) images.set(url, canvas);
  }
}

async function decodeSounds() {
  const context = getFootballAudioContext();
  if (!context) return;
  await Promise.all(
    decodedSoundUrls.map(async (url) => {
      const bytes = soundBytes.get(url);
      if (!bytes || soundBuffers.has(url)) return;
      soundBuffers.set(url, (await decodeSound(context, bytes)) ?? null);
    }),
  );
}

async function loadAll() {
  // Failed files are left out and loaded again before the next match.
  await runLimited(allUrls, 4, (url) => loadFile(url).catch(() => {}));
  await decodeSounds();
}

const hasRequiredPictures = () => requiredPictures.every((path) => images.has(footballAssetUrls[path] ?? ''));

export async function preloadFootballAssets(): Promise<void> {
  const earlier = preload;
  if (earlier) {
    await earlier;
    if (hasRequiredPictures()) return;
  }
  // Only the first caller that finds a picture missing starts the reload.
  if (preload === earlier) preload = loadAll();
  await preload;
}

export const getFootballImage = (url: string): HTMLCanvasElement | null => images.get(url) ?? null;

export const clearFootballImages = () => images.clear();

/** Null for a sound that is inaudible or not ready yet. */
export function playFootballSound(url: string, volume: number, loop = false): SoundHandle | null {
  if (volume <= audibleVolume) return null;
  const context = getFootballAudioContext();
  const buffer = soundBuffers.get(url);
  if (context && buffer) return playSoundBuffer(context, buffer, volume, loop);
  const bytes = soundBytes.get(url);
  const isWaiting = context && buffer === undefined && decodedSoundUrls.includes(url);
  return bytes && !isWaiting ? playSoundElement(soundDataUrl(url, bytes), volume, loop) : null;
}

/** Call it in the first gestures on the board: later sounds of a shot play outside any gesture. */
export function primeFootballAudio() {
  const context = getFootballAudioContext();
  if (!context) return;
  unlockAudioContext(context);
  if (isPrimed) return;
  isPrimed = true;
  decodeSounds().then(() =>
    warmUpAudio(context, soundBuffers.get(footballAsset('./download/Audio/sfx_ball_kick.mp3')) ?? undefined),
  );
}
