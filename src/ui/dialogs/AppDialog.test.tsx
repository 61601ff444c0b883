// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { AppDialog } from './AppDialog.tsx';

it('ignores the taps that an unasked dialog catches while it opens', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers({ toFake: ['performance'] });
  const onTap = vi.fn();
  const root = createRoot(document.createElement('div'));
  await act(async () =>
    root.render(
      <AppDialog open isUnasked title="خبر" onClose={() => {}}>
        <button type="button" onClick={onTap}>
          باشد
        </button>
      </AppDialog>,
    ),
  );
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'باشد');
  const tap = (detail: number) => button?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
  tap(1);
  expect(onTap).not.toHaveBeenCalled();
  // By keyboard.
  tap(0);
  expect(onTap).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(500);
  tap(1);
  expect(onTap).toHaveBeenCalledTimes(2);
  await act(async () => root.unmount());
  vi.useRealTimers();
});
