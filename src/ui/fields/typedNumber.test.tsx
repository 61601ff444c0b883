// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { NumberValueField } from './NumberValueField.tsx';
import { normalizeNumber, stepNumber } from './typedNumber.ts';

// `toBe` compares with `Object.is`, so the rows that expect NaN can pass. A thousands separator is
// refused, not skipped.
test.each([
  ['۴۰۰', 400],
  ['٤٠٠', 400],
  ['۲٫۵', 2.5],
  ['2/5', 2.5],
  ['-۳', -3],
  ['\u2212۳', -3],
  ['۴الف', Number.NaN],
  ['۱٬۰۰۰', Number.NaN],
])('%s means %s', (text, number) => {
  expect(Number(normalizeNumber(text))).toBe(number);
});

// An empty text counts as 0, so one step up gives 1. "x" yields null because it is no number,
// Enter because it is no step.
test.each([
  ['0.2', 'ArrowUp', { step: 0.1 }, '0.3'],
  ['1', 'ArrowDown', { min: 1 }, '1'],
  ['700', 'ArrowUp', { max: 600 }, '600'],
  ['', 'ArrowUp', { step: 'any' }, '1'],
  ['x', 'ArrowUp', {}, null],
  ['1', 'Enter', {}, null],
] as const)('"%s" after %s in %j is %s', (text, key, range, next) => {
  expect(stepNumber(text, key, range)).toBe(next);
});

test('a field shows what is typed, refuses what is no number, and follows a value from elsewhere', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const page = document.createElement('div');
  const root = createRoot(page);
  let seconds = 0;
  // Serves as both the parent's render and `onChange`, so typed values come back as props.
  const show = (value: number) => {
    seconds = value;
    root.render(<NumberValueField label="ثانیه" step="any" value={value} onChange={show} />);
  };
  await act(async () => show(10));
  const field = page.querySelector('input')!;
  const type = (text: string) =>
    act(async () => {
      // Assigning `field.value` would update React's own record of the value too, and `onChange`
      // would not fire.
      field.setRangeText(text, 0, field.value.length);
      // React listens at the root container, so the event has to bubble.
      field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    });
  for (const [text, value] of [
    ['۲٫', 2],
    ['۲٫۵', 2.5],
    ['', 0],
  ] as const) {
    await type(text);
    expect([field.value, seconds]).toEqual([text, value]);
  }
  // The last text was empty, which counts as 0 and brings no message.
  expect(page.textContent).not.toContain('وارد کنید');
  await type('ده');
  expect([field.value, seconds]).toEqual(['ده', Number.NaN]);
  expect(page.textContent).toContain('یک عدد وارد کنید');
  // A value from outside replaces even a text that is no number.
  await act(async () => show(7));
  expect(field.value).toBe('7');
  await act(async () => root.unmount());
});
