import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

/** Their pages draw whole scenes without a graphics card, and each of them keeps several cores busy. */
const sceneTests = [
  'arena3d',
  'boards',
  'characters',
  'colorFloor',
  'discoBeats',
  'discoParty',
  'effectEditor',
  'football',
  'hokm',
  'hotPotato',
  'laserRunner',
  'rigTool*',
  'shop',
  'tableArena',
  'volleyball',
].map((name) => `e2e/${name}.test.ts`);

/** Much longer than any test takes, so that a busy machine causes no failures. */
const patience = { testTimeout: 400_000, hookTimeout: 400_000, expect: { poll: { timeout: 120_000 } } };

const workersFor = (coresEach: number) => Math.max(1, Math.round(availableParallelism() / coresEach));

export default defineConfig({
  test: {
    globalSetup: 'e2e/kit/galleryOfRun.ts',
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{src,server,scripts,art}/**/*.test.{ts,tsx}'],
          // Start faster than processes.
          pool: 'threads',
          sequence: { groupOrder: 0 },
          ...patience,
        },
      },
      {
        test: {
          name: 'browser',
          include: ['e2e/**/*.test.ts'],
          exclude: sceneTests,
          maxWorkers: workersFor(1.4),
          sequence: { groupOrder: 1 },
          ...patience,
        },
      },
      {
        test: {
          name: 'browser-scenes',
          include: sceneTests,
          maxWorkers: workersFor(2.5),
          sequence: { groupOrder: 2 },
          ...patience,
        },
      },
    ],
  },
});
