import { useEffect } from 'react';
import { endEditGesture, setTool, undoLast } from './document/editor.ts';
import { layerTools } from './stage/layerTools.ts';

/** Number fields tell whether their text was changed. */
const textInputs = '[data-typing="true"], textarea, [contenteditable]:not([contenteditable="false"])';
const inputs = `input, select, ${textInputs}`;

const isInside = (target: EventTarget | null, selector: string) =>
  target instanceof Element && target.closest(selector) !== null;

function onKeyDown(event: KeyboardEvent) {
  const { key, code, target, ctrlKey, metaKey, shiftKey, altKey } = event;
  const isControl = ctrlKey || metaKey;
  // The physical keys count too, because a Persian keyboard has no Latin letters.
  if (isControl && !shiftKey && !altKey && (key.toLowerCase() === 'z' || code === 'KeyZ')) {
    if (isInside(target, textInputs)) return;
    event.preventDefault();
    if (event.repeat) return;
    if (target instanceof HTMLInputElement && target.dataset.typing) target.blur();
    undoLast();
    return;
  }
  if (isControl || altKey || isInside(target, inputs)) return;
  const letter = /^[a-z]$/i.test(key) ? key.toUpperCase() : code.replace('Key', '');
  const row = layerTools.find((row) => row.key === letter);
  if (!row) return;
  event.preventDefault();
  setTool(row.tool);
}

/** Keys of the whole page; also ends a drag wherever the pointer is released. */
export function useEditorKeys() {
  useEffect(() => {
    const ends = ['pointerup', 'pointercancel', 'blur'];
    window.addEventListener('keydown', onKeyDown);
    for (const name of ends) window.addEventListener(name, endEditGesture);
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      for (const name of ends) window.removeEventListener(name, endEditGesture);
    };
  }, []);
}
