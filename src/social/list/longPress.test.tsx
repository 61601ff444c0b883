// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { useLongPress } from './longPress.ts';

/**
 * A link with the handlers spread on it, as the hook expects.
 */
function Row({ onLongPress }: { onLongPress: () => void }) {
  return (
    <a href="#chat" {...useLongPress(onLongPress)}>
      row
    </a>
  );
}

test('the release of a long press is no tap on the dialog that it has opened', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const onLongPress = vi.fn();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  act(() => root.render(<Row onLongPress={onLongPress} />));
  // Plays one touch of the given length and tells whether its `touchend` was prevented. Mouse
  // events can stand in for pointer events, because the handlers read just the button and the
  // coordinates that both share.
  const touch = (ms: number) => {
    const row = document.querySelector('a');
    row?.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
    vi.advanceTimersByTime(ms);
    row?.dispatchEvent(new MouseEvent('pointerup', { bubbles: true }));
    const end = new Event('touchend', { bubbles: true, cancelable: true });
    row?.dispatchEvent(end);
    return end.defaultPrevented;
  };
  // 100 ms is below the limit of 480 ms, so the timer is cleared before it fires; the 600 ms of
  // the next touch exceed it.
  expect([touch(100), onLongPress.mock.calls.length]).toEqual([false, 0]);
  expect([touch(600), onLongPress.mock.calls.length]).toEqual([true, 1]);
  // No click followed the long press, so the new press itself has to reset the flag; otherwise
  // this short tap would be prevented too.
  expect(touch(100)).toBe(false);
  act(() => root.unmount());
  vi.useRealTimers();
});
