// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, test, vi } from 'vitest';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import { openModal } from '#ui/dialogs/modalStack.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { useEditorKeys } from './useEditorKeys.ts';

// React warns about updates in `act` unless this flag is set.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const store = flowEditorStore.getState();
const nodeCount = () => flowEditorStore.getState().nodes.length;

function Keys() {
  useEditorKeys(() => ({ x: 220, y: 220 }));
  return <input />;
}

/** Returns whether the page took the key from the browser. */
function press(key: string, traits: KeyboardEventInit = {}, on: Element = document.body): boolean {
  // `dispatchEvent` returns false once a cancelable event has been prevented, hence the negation.
  return !on.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...traits }));
}

beforeEach(() => {
  // The store is shared between tests, so each begins by loading an empty flow and adding one
  // node.
  store.load(emptyFlow);
  store.addNode('action.say', { x: 0, y: 0 });
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() => root.render(<Keys />));
  // Vitest runs the returned function after the test. Without the unmount, the old window listener
  // would answer the next test's keys as well.
  return () => act(() => root.unmount());
});

test('copies, cuts, pastes at the pointer, and undoes on any keyboard layout', () => {
  // Works without selecting anything first, so it relies on `addNode` leaving the new node
  // selected.
  expect(press('c', { ctrlKey: true })).toBe(true);
  press('V', { metaKey: true });
  expect(flowEditorStore.getState().nodes[1]?.position).toEqual({ x: 220, y: 220 });
  // The pasted node is the selected one, so the cut takes the count from 2 to 1. The undo then
  // brings it back to 2, and the redo cuts it again.
  press('x', { ctrlKey: true });
  expect(nodeCount()).toBe(1);
  // The typed letter isn't "z" here; the match comes from the key's `code`.
  press('ظ', { code: 'KeyZ', ctrlKey: true });
  expect(nodeCount()).toBe(2);
  press('Z', { ctrlKey: true, shiftKey: true });
  expect(nodeCount()).toBe(1);
  expect(press('s', { ctrlKey: true })).toBe(false);
  expect(press('c')).toBe(false);
});

test('leaves the keys to texts and open dialogs', () => {
  // The event still bubbles up to the window, but its target is the input.
  expect(press('Delete', {}, document.querySelector('input')!)).toBe(false);
  const close = openModal({ element: document.createElement('div'), layer: 'dialog', dismiss: null });
  expect(press('c', { ctrlKey: true })).toBe(false);
  expect(press('Delete')).toBe(false);
  expect(nodeCount()).toBe(1);
  close();
  expect(press('Delete')).toBe(true);
  expect(nodeCount()).toBe(0);
});
