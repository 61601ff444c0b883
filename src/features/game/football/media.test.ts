/*
 * Checks how the football media are preloaded, with the file list and the loaders replaced by
 * fakes. The fakes note each file that was loaded and how many pictures were under way at once.
 * Each test imports the module anew, as it keeps its pictures and its running preload in module
 * variables.
 */
import { beforeEach, expect, it, vi } from 'vitest';

const folder = 'src/features/game/football/download/';
const pictures = [
  ...['background', 'goal-top2', 'goal-bottom2', 'ball-texture', 'DISC-blue', 'DISC-red'],
  ...['001', '002', '003', '004'].map((number) => `PITCH-${number}`),
  ...['001', '002', '003', '004', '005', '006', '007', '008', '009'].map((number) => `DISC-${number}`),
  'FX-effect-Goals/goal-explosion',
].map((name) => `images/${name}.png`);
const files = [...pictures, 'Audio/sfx_goal.mp3', 'Audio/sfx_ball_kick.mp3'];

const loaded: string[] = [];
let missing: string | null = null;
let running = 0;
let mostRunning = 0;

async function loadPicture(url: string) {
  running += 1;
  mostRunning = Math.max(mostRunning, running);
  // Yields to the timer queue, so that loads started together overlap and can be counted.
  await new Promise((resolve) => setTimeout(resolve));
  running -= 1;
  // A failed load is not noted in the list, so a file that fails once and then loads counts once.
  if (url === missing) throw new Error('offline');
  loaded.push(url);
  return { width: 1, height: 1 };
}

async function fetchSound(url: string) {
  loaded.push(url);
  return new Uint8Array(1);
}

beforeEach(() => {
  loaded.length = 0;
  mostRunning = 0;
  // Must come before the import in each test; otherwise the pictures of the test before would
  // still be there. The mocks below are not hoisted and apply to later imports.
  vi.resetModules();
  vi.doMock('#media/gameMediaFiles.generated.ts', () => ({
    gameMediaFiles: Object.fromEntries(files.map((file) => [folder + file, file])),
  }));
  vi.doMock('#media/assetManager.ts', () => ({
    fetchMediaBytes: fetchSound,
    loadImageCanvas: loadPicture,
  }));
});

it('loads every file once for all callers, four pictures at a time', async () => {
  const football = await import('./media.ts');
  await Promise.all([football.preloadFootballAssets(), football.preloadFootballAssets()]);
  await football.preloadFootballAssets();
  // 20 pictures and 2 sounds, although three calls were made.
  expect(loaded).toHaveLength(files.length);
  expect(mostRunning).toBe(4);
});

it('loads again what a match cannot do without', async () => {
  const football = await import('./media.ts');
  missing = football.footballAsset('./download/images/PITCH-003.png');
  await football.preloadFootballAssets();
  expect(football.getFootballImage(missing)).toBeNull();
  const url = missing;
  missing = null;
  await Promise.all([football.preloadFootballAssets(), football.preloadFootballAssets()]);
  expect(football.getFootballImage(url)).not.toBeNull();
  // The first round notes 21 files and the second adds the missing one. A reload by both callers,
  // or of all files, would give more.
  expect(loaded).toHaveLength(files.length);
});
