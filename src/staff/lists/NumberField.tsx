import { TextField } from '#ui/fields/TextField.tsx';

interface NumberFieldProps {
  label: string;
  hint?: string;
  placeholder?: string;
  /** As typed. */
  value: string;
  min: number;
  max?: number;
  step?: number | 'any';
  disabled?: boolean;
  onChange: (text: string) => void;
}

/** A number that staff set; whole unless `step` says otherwise. */
export const NumberField = ({ onChange, step, ...field }: NumberFieldProps) => (
  <TextField
    size="sm"
    type="number"
    inputMode={step === undefined ? 'numeric' : 'decimal'}
    dir="ltr"
    step={step}
    onChange={(event) => onChange(event.target.value)}
    {...field}
  />
);
