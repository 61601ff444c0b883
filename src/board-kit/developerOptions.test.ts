// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';

async function load(stored: string) {
  localStorage.setItem('nuvaro-developer', stored);
  // The store reads storage once, while its module is evaluated. Without the reset, the second
  // case would import the cached module and see the options of the first.
  vi.resetModules();
  return (await import('./developerOptions.ts')).developerOptionsStore;
}

it.each([
  ['{"developerMode":true,"football":{}}', { developerMode: true, football: { showColliders: true } }],
  ['{"isDeveloperPanelOpen":null}', { isDeveloperPanelOpen: true, developerMode: false }],
  ['{', { arena3DMovementPrediction: true }],
])('developer options stored as %s load as %j', async (stored, expected) => {
  expect((await load(stored)).getState()).toMatchObject(expected);
});

it('a changed option keeps its neighbours and outlives the page', async () => {
  // `later` is no known option. It survives because both the setter and `pickOptions` spread the
  // existing football object instead of listing its keys.
  (await load('{"football":{"later":1}}')).getState().setFootballShowColliders(false);
  const football = { later: 1, showColliders: false };
  expect(JSON.parse(localStorage.getItem('nuvaro-developer') ?? '')).toMatchObject({ football });
});
