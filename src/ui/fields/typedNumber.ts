import { type ChangeEvent, type KeyboardEvent, useState } from 'react';
import { normalizeDigits } from './typedInput.ts';

/** Converts a number typed on any keyboard to what `Number` reads. */
export const normalizeNumber = (text: string) =>
  normalizeDigits(text)
    .replace(/[\u066b/]/g, '.')
    .replace('\u2212', '-');

export interface NumberRange {
  min?: number | undefined;
  max?: number | undefined;
  /** Of the arrow keys. Without it the number is whole. */
  step?: number | 'any' | undefined;
}

const directions: Partial<Record<string, number>> = { ArrowUp: 1, ArrowDown: -1 };

/** The text after an arrow key; null when the key changes nothing. */
export function stepNumber(text: string, key: string, range: NumberRange): string | null {
  const { min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY, step = 1 } = range;
  const change = (directions[key] ?? 0) * (step === 'any' ? 1 : step);
  // Without the last digits, 0.1 + 0.2 is 0.3.
  const next = Number((Number(text) + change).toPrecision(12));
  if (change === 0 || Number.isNaN(next)) return null;
  return String(Math.min(max, Math.max(min, next)));
}

interface TypedNumber extends NumberRange {
  value: string;
  /** Gets the text as `Number` reads it. */
  onChange: (text: string) => void;
}

/**
 * Properties of a text field that takes a number, and shows its digits as they are typed. A field of `type="number"`
 * would refuse Persian ones, and be empty.
 */
export function useTypedNumber({ value, onChange, ...range }: TypedNumber) {
  const [typed, setTyped] = useState(value);
  const change = (text: string) => {
    setTyped(text);
    onChange(normalizeNumber(text));
  };
  const unsigned = range.step === undefined ? 'numeric' : 'decimal';
  return {
    dir: 'ltr',
    autoComplete: 'off',
    // Only the full keyboard of an iPhone has a minus.
    inputMode: range.min === undefined ? 'text' : unsigned,
    value: normalizeNumber(typed) === value ? typed : value,
    onChange: (event: ChangeEvent<HTMLInputElement>) => change(event.target.value),
    onBlur: () => setTyped(value),
    onKeyDown: (event: KeyboardEvent) => {
      const next = stepNumber(value, event.key, range);
      if (next === null) return;
      event.preventDefault();
      change(next);
    },
  } as const;
}
