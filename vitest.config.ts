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

/** The client's billing against the real server. */
const withoutBrowser = 'e2e/storePurchase.test.ts';

const unitTests = (name: string, ...include: string[]) => ({
  // Threads start faster than processes.
  test: { name, include, pool: 'threads' as const, sequence: { groupOrder: 0 }, ...patience },
});

/** Files that run in one process one after another also share its modules and its browser. */
const browserTests = { isolate: false, setupFiles: 'e2e/kit/tellFailures.ts', ...patience };

export default defineConfig({
  test: {
    globalSetup: 'e2e/kit/galleryOfRun.ts',
    projects: [
      unitTests('unit-client', '{src,scripts,art}/**/*.test.{ts,tsx}'),
      unitTests('unit-server', 'server/**/*.test.ts', withoutBrowser),
      {
        test: {
          name: 'browser',
          include: ['e2e/**/*.test.ts'],
          exclude: [...sceneTests, withoutBrowser],
          maxWorkers: workersFor(1.4),
          sequence: { groupOrder: 1 },
          ...browserTests,
        },
      },
      {
        test: {
          name: 'browser-scenes',
          include: sceneTests,
          maxWorkers: workersFor(2.5),
          sequence: { groupOrder: 2 },
          ...browserTests,
        },
      },
    ],
  },
});
