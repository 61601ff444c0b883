import {
  ensureGameAudioContext,
  playCachedGameAudio,
  preloadGameAudioUrls,
  unlockGameAudioPlayback,
} from '#core/audio/gameAudio.ts';
import { loadImageCanvas } from '#media/assetManager.ts';
import { gameMediaFiles } from '#media/gameMediaFiles.generated.ts';
import { getMediaBase } from '#media/mediaBase.ts';
import { runLimited } from '#media/runLimited.ts';
import { isSoundAssetUrl } from '#media/soundSource.ts';

const folder = 'src/features/game/football/';

/** Media URLs by path, such as "./download/Audio/sfx_goal.mp3". */
export const footballAssetUrls: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(gameMediaFiles)
    .filter(([source]) => source.startsWith(folder))
    .map(([source, name]) => [`./${source.slice(folder.length)}`, `${getMediaBase()}/${name}`]),
);

const allUrls = Object.values(footballAssetUrls);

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
let preload: Promise<void> | null = null;

export function footballAsset(path: string): string {
  const url = footballAssetUrls[path];
  if (!url) throw new Error(`Football download asset not found: ${path}`);
  return url;
}

export const getFootballAudioContext = ensureGameAudioContext;

async function loadPicture(url: string) {
  if (images.has(url)) return;
  const canvas = await loadImageCanvas(url);
  if (canvas.width > 0 && canvas.height > 0) images.set(url, canvas);
}

async function loadAll() {
  // Without a context no sound is decoded.
  getFootballAudioContext();
  // Failed files are left out and loaded again before the next match.
  await Promise.all([
    preloadGameAudioUrls(allUrls.filter(isSoundAssetUrl)),
    runLimited(
      allUrls.filter((url) => !isSoundAssetUrl(url)),
      4,
      (url) => loadPicture(url).catch(() => {}),
    ),
  ]);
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

export const playFootballSound = playCachedGameAudio;

/** Call it in the first gestures on the board: later sounds of a shot play outside any gesture. */
export const primeFootballAudio = () =>
  unlockGameAudioPlayback(footballAsset('./download/Audio/sfx_ball_kick.mp3'));
