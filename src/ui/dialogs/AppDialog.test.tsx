// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { AppDialog } from './AppDialog.tsx';

// A click counts only if its press began late enough after the opening; a click by keyboard has no
// press and always counts here. The steps share one dialog and one counter, so their order
// matters.
it('ignores the taps that begin while an unasked dialog opens', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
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
  // The root's own div is not in the document, so the button is found only because the dialog
  // renders through a portal.
  const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'باشد');
  const press = () => {
    const event = new PointerEvent('pointerdown', { bubbles: true });
    // The clock of jsdom's events began at another moment.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() });
    button?.dispatchEvent(event);
  };
  const click = (detail: number) => button?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
  // The finger went down before there was a dialog.
  click(1);
  expect(onTap).not.toHaveBeenCalled();
  // By keyboard.
  click(0);
  expect(onTap).toHaveBeenCalledTimes(1);
  press();
  // The press came too early, so its click is ignored even 450 ms later. The wait also carries the
  // next press past the guarded time.
  await new Promise((resolve) => setTimeout(resolve, 450));
  click(1);
  expect(onTap).toHaveBeenCalledTimes(1);
  press();
  click(1);
  expect(onTap).toHaveBeenCalledTimes(2);
  await act(async () => root.unmount());
});
