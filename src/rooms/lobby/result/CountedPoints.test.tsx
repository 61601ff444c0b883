// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CountedPoints } from './CountedPoints.tsx';

// The flag tells React that act is in use; without it, updates log warnings. Fake timers let the
// test jump through the count.
beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  { prefersLessMotion: false, texts: ['0', '-20'] },
  { prefersLessMotion: true, texts: ['-20', '-20'] },
])('points with less motion $prefersLessMotion begin and end as $texts', ({ prefersLessMotion, texts }) => {
  // Must be replaced before rendering, since jsdom has no matchMedia of its own.
  vi.stubGlobal('matchMedia', () => ({ matches: prefersLessMotion }));
  const box = document.createElement('div');
  const root = createRoot(box);
  const readShown = () => box.querySelector('[aria-hidden]')?.textContent;
  act(() => root.render(<CountedPoints points={-20} />));
  const first = readShown();
  // Long enough for the count from 0 to -20 to finish. With less motion the final value is there
  // from the first render.
  act(() => vi.advanceTimersByTime(700));
  expect([first, readShown()]).toEqual(texts);
  act(() => root.unmount());
});
