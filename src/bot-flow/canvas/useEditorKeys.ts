/*
 * Listens for keys on the window and runs the matching store action. A press is first dropped if
 * it belongs to a text field or an open dialog, then looked up in `actionOf`, and only a match is
 * taken from the browser.
 */
import { useEffect, useEffectEvent } from 'react';
import { hasOpenModal } from '#ui/dialogs/modalStack.ts';
import { flowEditorStore } from '../store/flowEditorStore.ts';
import { isTypingTarget } from './targets.ts';

interface Point {
  x: number;
  y: number;
}

/** What a key does; undefined when it isn't the editor's. */
function actionOf(event: KeyboardEvent, pastePoint: () => Point): (() => void) | undefined {
  const store = flowEditorStore.getState();
  const isCommand = event.ctrlKey || event.metaKey;
  const key = event.key.toLowerCase();
  // `code` names the key's place, so undo works on layouts where that key types another letter;
  // `key` covers layouts that have Z elsewhere.
  if (isCommand && (event.code === 'KeyZ' || key === 'z')) return event.shiftKey ? store.redo : store.undo;
  if (event.key === 'Delete' || event.key === 'Backspace') return store.deleteSelection;
  if (!isCommand) return undefined;
  const actions: Record<string, () => void> = {
    c: store.copySelection,
    // Deletes only if the copy reports success, so nothing is removed that can't be pasted back.
    x: () => store.copySelection() && store.deleteSelection(),
    v: () => store.pasteClipboard(pastePoint()),
    d: store.duplicateSelection,
    a: store.selectAll,
  };
  // Undefined for other letters, which leaves shortcuts such as Ctrl+S to the browser.
  return actions[key];
}

/** The editor's keys, while the canvas is shown. */
export function useEditorKeys(getPastePoint: () => Point) {
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    if (isTypingTarget(event.target) || hasOpenModal()) return;
    const action = actionOf(event, getPastePoint);
    if (!action) return;
    event.preventDefault();
    action();
  });

  // Registered once per mount; the effect event still sees the `getPastePoint` of the latest
  // render.
  useEffect(() => {
    const listener = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
