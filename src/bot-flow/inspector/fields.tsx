/*
 * Wraps the shared form controls for the inspector, giving them one dark, small look. The wrappers
 * for text, choices and checkboxes also turn DOM events into plain values, so the forms built on
 * them deal with strings and booleans only. All are controlled and hold no state.
 */
import type { ComponentProps, ReactNode } from 'react';
import { NumberValueField } from '#ui/fields/NumberValueField.tsx';
import { SelectField, type SelectOption } from '#ui/fields/SelectField.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

/**
 * As const keeps the literal types, which a plain object would widen to string.
 */
const look = { tone: 'dark', size: 'sm' } as const;

export const Hint = ({ children }: { children: ReactNode }) => (
  <p className="text-white/60 text-xs leading-5">{children}</p>
);

interface TextAreaProps {
  label: string;
  value: string;
  onChange: (text: string) => void;
  /** Least height, as a class. */
  height?: string;
  rows?: number;
}

export const TextArea = ({ label, value, onChange, height, rows }: TextAreaProps) => (
  <TextField
    {...look}
    multiline
    label={label}
    value={value}
    rows={rows}
    fieldClassName={height}
    onChange={(event) => onChange(event.target.value)}
  />
);

/**
 * Shares its props type with TextArea but ignores height and rows.
 */
export const TextLine = ({ label, value, onChange }: TextAreaProps) => (
  <TextField {...look} label={label} value={value} onChange={(event) => onChange(event.target.value)} />
);

/**
 * The caller's props are spread last, so they win over the common look.
 */
export const NumberInput = (field: ComponentProps<typeof NumberValueField>) => (
  <NumberValueField {...look} {...field} />
);

interface ChoiceProps<Value extends string> {
  label: string;
  value: Value;
  options: readonly SelectOption[];
  onChange: (value: Value) => void;
}

/**
 * The cast holds only while each option's value belongs to Value; the options' type does not check
 * this.
 */
export const Choice = <Value extends string>({ onChange, ...field }: ChoiceProps<Value>) => (
  <SelectField {...look} {...field} onChange={(event) => onChange(event.target.value as Value)} />
);

interface CheckProps {
  label: string;
  checked: boolean;
  onChange: (isChecked: boolean) => void;
}

/**
 * The label encloses the checkbox, so a click on the text toggles it without an id.
 */
export const Check = ({ label, checked, onChange }: CheckProps) => (
  <label className="flex min-h-8 cursor-pointer items-center gap-2.5 font-bold text-sm">
    <input
      type="checkbox"
      className="size-4.5 shrink-0 accent-sky-500"
      checked={checked}
      onChange={(event) => onChange(event.target.checked)}
    />
    {label}
  </label>
);
