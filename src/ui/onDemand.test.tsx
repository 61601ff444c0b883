// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { dialogOnDemand } from './onDemand.tsx';

// Each case lets the import fail and compares the requests made before `onClose`. An unasked
// dialog closes at once, so its list stays empty. The other passes through `reloadForScript`,
// which asks for the health address first and then for each preloaded script.
it.each([
  ['reloads nothing for a dialog that opened by itself', true, []],
  ['requests lost scripts again, whose failure iPhones keep over a reload', false, ['health', 'pages.js']],
])('%s', async (_what, isUnasked, expected) => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // The page was reloaded a moment ago.
  sessionStorage.setItem('nuvaro:reloaded-for-script', String(Date.now()));
  // `requestScriptsAgain` finds its files through this link; without it only `health` would be
  // recorded.
  document.head.innerHTML = '<link rel="modulepreload" href="/assets/pages.js">';
  const requested: (string | undefined)[] = [];
  // An empty `Response` has status 200, so the health check counts as online.
  vi.stubGlobal('fetch', async (url: string) => {
    requested.push(url.split('/').at(-1));
    return new Response();
  });
  const Dialog = dialogOnDemand<{ open: boolean; onClose: () => void }>(
    () => Promise.reject(new TypeError('Importing a module script failed.')),
    { isUnasked },
  );
  const onClose = vi.fn();
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Dialog open onClose={onClose} />));
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  expect(requested).toEqual(expected);
  await act(async () => root.unmount());
  vi.unstubAllGlobals();
});
