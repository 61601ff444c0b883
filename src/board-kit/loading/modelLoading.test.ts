/*
 * Checks how often a failing model is downloaded, with every fetch rejected: the cached error
 * blocks new downloads until it is forgotten or expires, and a load caught in flight by an opening
 * view retries itself.
 */
import { expect, it, vi } from 'vitest';
import { fetchMediaBytes } from '#media/assetManager.ts';
import { forgetFailedModels, preloadMediaGltfList } from './modelLoading.ts';

vi.mock('#media/assetManager.ts', () => ({ fetchMediaBytes: vi.fn(() => Promise.reject(new Error('404'))) }));

it('loads a model that has failed once more for a view that opens', async () => {
  vi.useFakeTimers();
  // Advancing by 0 ms lets the rejection reach the loader's catch block. The returned count is
  // cumulative.
  const load = async () => {
    preloadMediaGltfList(['figure.glb']);
    await vi.advanceTimersByTimeAsync(0);
    return vi.mocked(fetchMediaBytes).mock.calls.length;
  };
  expect(await load()).toBe(1);
  // A scene that still waits for the model has to receive the error.
  expect(await load()).toBe(1);
  forgetFailedModels();
  expect(await load()).toBe(2);
  // Outlasts the 2000 ms for which a failure is kept.
  await vi.advanceTimersByTimeAsync(3000);
  expect(await load()).toBe(3);
  vi.useRealTimers();
});

it('loads a model anew for a view that opened while it was about to fail', async () => {
  vi.mocked(fetchMediaBytes).mockClear();
  preloadMediaGltfList(['wig.glb']);
  // No failure is recorded yet, so only the raised opening counter causes the second fetch.
  forgetFailedModels();
  await new Promise((resolve) => setTimeout(resolve));
  expect(fetchMediaBytes).toHaveBeenCalledTimes(2);
});
