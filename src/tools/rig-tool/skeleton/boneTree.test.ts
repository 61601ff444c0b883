// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { buildSkeleton, takeModel } from '../skinning/rigForTests.ts';
import { viewerState } from '../state.ts';
import { findBoneByRole } from './bones.ts';
import { renderBoneTree, showSelectedRow } from './boneTree.ts';

// Stands in for the page with just the two elements that renderBoneTree and showSelectedRow use.
vi.mock('../page/controls.ts', () => ({
  controls: { boneTree: document.createElement('div'), boneCount: document.createElement('b') },
}));
vi.mock('../display/fittedOverlay.ts', () => ({ removeNumberedOverlay: () => {} }));

test('one click closes the branch that was opened for the selected bone', async () => {
  const { controls } = await import('../page/controls.ts');
  // Neck lies under Spine, so Spine's row has a real toggle button. A leaf has a span instead,
  // which the selector below skips.
  takeModel(buildSkeleton(['Spine', '', [0, 1, 0]], ['Neck', 'Spine', [0, 1.4, 0]]));
  renderBoneTree();
  const toggle = controls.boneTree.querySelector<HTMLElement>('button.toggle');
  const openState = () => toggle?.getAttribute('aria-expanded');
  toggle?.click();
  expect(openState()).toBe('false');
  viewerState.selectedBone = findBoneByRole('neck');
  showSelectedRow();
  expect(openState()).toBe('true');
  // Spine still counts as collapsed here, because showing the selected row does not change that. A
  // toggle that went by the remembered state instead of the visible one would leave the branch
  // open.
  toggle?.click();
  expect(openState()).toBe('false');
});
