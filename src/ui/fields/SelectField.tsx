/*
 * Renders a native select in the shared field frame, with its own chevron in place of the
 * browser's arrow. Frame props go to `FieldFrame`, the remaining ones to the select element, so
 * value, change handler and ref work as on a plain select. One id links label, control and
 * message.
 */
import { type ComponentPropsWithRef, type ReactNode, useId } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Chevron } from '../pictures/Chevron.tsx';
import { FieldFrame, type FieldFrameProps, fieldDescription } from './FieldFrame.tsx';
import { fieldSizes, fieldTones } from './fieldLook.ts';

export interface SelectOption {
  value: string;
  label: string;
  disabled?: boolean;
}

/**
 * The frame's props replace native ones of the same name, such as `size`, which is a number on a
 * select. Children are left out because the options come from `options`.
 */
interface SelectFieldProps
  extends FieldFrameProps,
    Omit<ComponentPropsWithRef<'select'>, keyof FieldFrameProps | 'children'> {
  /**
   * Values must be unique, as they are also the React keys.
   */
  options: readonly SelectOption[];
  /** Text of the empty option, which a required field cannot select again. */
  placeholder?: string;
  startAdornment?: ReactNode;
  /** Added to the select element. */
  fieldClassName?: string;
}

export function SelectField({
  label,
  hint,
  error,
  tone = 'light',
  size = 'md',
  className,
  fieldClassName,
  options,
  placeholder,
  startAdornment,
  ...field
}: SelectFieldProps) {
  const generatedId = useId();
  // The caller's id wins; the generated one keeps label and message linked when none is given.
  const id = field.id ?? generatedId;
  const frame = { label, hint, error, tone, size, className };
  // The text takes the placeholder colour while the `value` prop is empty or not given.
  const colors = fieldTones[tone];
  return (
    <FieldFrame {...frame} fieldId={id} disabled={field.disabled}>
      {startAdornment && (
        <span className={joinClasses('flex shrink-0 items-center', fieldSizes[size].adornment)}>
          {startAdornment}
        </span>
      )}
      <select
        dir="rtl"
        {...field}
        id={id}
        lang="fa"
        aria-invalid={error ? true : undefined}
        aria-describedby={fieldDescription(id, frame)}
        className={joinClasses(
          'w-full min-w-0 flex-1 cursor-pointer appearance-none self-stretch bg-transparent font-bold outline-none disabled:cursor-not-allowed',
          fieldSizes[size].text,
          field.value ? colors.text : colors.placeholder,
          fieldClassName,
        )}
      >
        {placeholder !== undefined && (
          <option value="" disabled={field.required} className="text-ink">
            {placeholder}
          </option>
        )}
        {options.map((option) => (
          <option key={option.value} value={option.value} disabled={option.disabled} className="text-ink">
            {option.label}
          </option>
        ))}
      </select>
      <Chevron className={joinClasses('pointer-events-none size-5 shrink-0 -rotate-90', colors.chevron)} />
    </FieldFrame>
  );
}
