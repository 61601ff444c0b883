// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { appReleaseUpdatedKey } from '#media/platform.ts';
import { useServerGates } from './useServerGates.ts';

/**
 * Mock factories are moved above the imports, so the functions they return have to be created by
 * then too.
 */
const { clearMediaCaches, purgeOldMediaCaches } = vi.hoisted(() => ({
  clearMediaCaches: vi.fn(async () => {}),
  purgeOldMediaCaches: vi.fn(async () => {}),
}));
vi.mock('#media/assetManager.ts', () => ({ clearMediaCaches, purgeOldMediaCaches }));
// The rest of the module stays real, including the event name used below; on a development host
// the hook would purge old caches instead of clearing all.
vi.mock('#media/platform.ts', async (load) => ({ ...(await load<object>()), isDevHost: () => false }));
vi.mock('#core/rest/users.ts', () => ({ getSettings: async () => ({ version: '999.0.0' }) }));

function Shell() {
  return useServerGates().isUpdateShown ? 'update' : 'app';
}

it('clears the media once for a forced update', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const page = document.createElement('div');
  const root = createRoot(page);
  await act(async () => root.render(<Shell />));
  expect(page.textContent).toBe('update');
  // Triggers a second poll through the window listener. The hook's ref has to keep the count at
  // one, whatever gates that poll sets.
  await act(async () => dispatchEvent(new Event(appReleaseUpdatedKey)));
  expect(clearMediaCaches).toHaveBeenCalledTimes(1);
  expect(purgeOldMediaCaches).not.toHaveBeenCalled();
  await act(async () => root.unmount());
});
