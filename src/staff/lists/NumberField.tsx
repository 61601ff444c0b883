import { TextField } from '#ui/fields/TextField.tsx';
import { useTypedNumber } from '#ui/fields/typedNumber.ts';

interface NumberFieldProps {
  label: string;
  hint?: string;
  placeholder?: string;
  /** As typed, in Latin digits. */
  value: string;
  min: number;
  max?: number;
  step?: number | 'any';
  disabled?: boolean;
  onChange: (text: string) => void;
}

/** A number that staff set; whole unless `step` says otherwise. */
export function NumberField({ value, min, max, step, onChange, ...field }: NumberFieldProps) {
  const typing = useTypedNumber({ value, min, max, step, onChange });
  return <TextField size="sm" {...field} {...typing} />;
}
