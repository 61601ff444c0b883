/*
 * Lays out what fields have in common: a label around a coloured box that holds the control, and a
 * message below. The control comes as `children` and is tied to label and message by `fieldId`
 * alone. `fieldDescription` gives the control the id of the message drawn here.
 */
import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type FieldSize, type FieldTone, fieldSizes, fieldTones } from './fieldLook.ts';

export interface FieldFrameProps {
  label?: ReactNode;
  hint?: ReactNode;
  error?: ReactNode;
  tone?: FieldTone;
  size?: FieldSize;
  className?: string;
}

interface FrameProps extends FieldFrameProps {
  /**
   * Must equal the control's id, since the label points to it.
   */
  fieldId: string;
  /**
   * Changes the look alone; the caller also has to disable the control.
   */
  disabled?: boolean;
  alignTop?: boolean;
  children: ReactNode;
}

/** A field's label, coloured box, and hint or error. */
export function FieldFrame({
  fieldId,
  label,
  hint,
  error,
  tone = 'light',
  size = 'md',
  className,
  disabled,
  alignTop,
  children,
}: FrameProps) {
  const [sizes, colors] = [fieldSizes[size], fieldTones[tone]];
  return (
    <label htmlFor={fieldId} className={joinClasses('block text-start', className)}>
      {label && (
        <span className={joinClasses('block font-extrabold', sizes.label, colors.label)}>{label}</span>
      )}
      <span
        className={joinClasses(
          'field',
          sizes.box,
          colors.box,
          alignTop ? 'items-start py-2.5' : 'items-center',
          Boolean(error) && 'has-error',
          disabled && 'cursor-not-allowed opacity-55',
        )}
      >
        {children}
      </span>
      {error ? (
        <span id={`${fieldId}-error`} className="mt-1.5 block text-sm font-bold text-ember">
          {error}
        </span>
      ) : (
        hint && (
          <span id={`${fieldId}-hint`} className={joinClasses('mt-1.5 block text-sm', colors.hint)}>
            {hint}
          </span>
        )
      )}
    </label>
  );
}

/** Id of the field's hint or error, for `aria-describedby`. */
export function fieldDescription(fieldId: string, { error, hint }: FieldFrameProps): string | undefined {
  // Same precedence as in the rendering, where an error replaces the hint. For the id "age" with
  // both set, the result is "age-error".
  if (error) return `${fieldId}-error`;
  return hint ? `${fieldId}-hint` : undefined;
}
