import { useState } from 'react';
import type { FieldFrameProps } from './FieldFrame.tsx';
import { TextField } from './TextField.tsx';
import { type NumberRange, useTypedNumber } from './typedNumber.ts';

interface NumberValueFieldProps extends FieldFrameProps, NumberRange {
  value: number;
  /** Gets NaN for a text that is no number, and 0 for an empty field. */
  onChange: (value: number) => void;
}

const textOf = (value: number) => (Number.isNaN(value) ? '' : String(value));

/** Keeps its text while it means the value. */
export function NumberValueField(props: NumberValueFieldProps) {
  const { value, min, max, step, error, onChange, ...frame } = props;
  const [text, setText] = useState(() => textOf(value));
  const typing = useTypedNumber({
    value: Object.is(Number(text), value) ? text : textOf(value),
    min,
    max,
    step,
    onChange: (next) => {
      setText(next);
      onChange(Number(next));
    },
  });
  return <TextField {...frame} {...typing} error={error || (Number.isNaN(value) && 'یک عدد وارد کنید')} />;
}
