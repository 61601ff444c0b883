/*
 * Draws a text input or a textarea inside a `FieldFrame`, with optional adornments beside it. The
 * look and message props go to the frame, the remaining ones to `Control`, and both get the same
 * id. `multiline` decides which element is rendered and is taken out before the props reach it.
 */
import { type ComponentPropsWithRef, type ReactNode, useId } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { FieldFrame, type FieldFrameProps, fieldDescription } from './FieldFrame.tsx';
import { fieldSizes, fieldTones } from './fieldLook.ts';

interface OwnProps extends FieldFrameProps {
  /** Added to the input. */
  fieldClassName?: string;
  startAdornment?: ReactNode;
  endAdornment?: ReactNode;
}

/**
 * Own props replace the element's attributes of the same name. Without the `Omit`, the numeric
 * `size` of an input would clash with the named sizes here.
 */
type InputProps = { multiline?: false } & Omit<ComponentPropsWithRef<'input'>, keyof OwnProps>;
type TextAreaProps = { multiline: true } & Omit<ComponentPropsWithRef<'textarea'>, keyof OwnProps>;

type TextFieldProps = OwnProps & (InputProps | TextAreaProps);

export function TextField({
  label,
  hint,
  error,
  tone = 'light',
  size = 'md',
  className,
  fieldClassName,
  startAdornment,
  endAdornment,
  ...field
}: TextFieldProps) {
  const generatedId = useId();
  const id = field.id ?? generatedId;
  const frame = { label, hint, error, tone, size, className };
  // `Control` spreads these after the caller's props, so they win: a `lang` from outside has no
  // effect. An empty `error` does not mark the field invalid.
  const shared = {
    id,
    lang: 'fa',
    dir: field.dir ?? 'rtl',
    'aria-invalid': error ? true : undefined,
    'aria-describedby': fieldDescription(id, frame),
  } as const;
  const look = joinClasses(
    'w-full min-w-0 flex-1 bg-transparent font-bold outline-none disabled:cursor-not-allowed',
    fieldSizes[size].text,
    fieldTones[tone].text,
  );
  const adornmentLook = joinClasses('flex shrink-0 items-center', fieldSizes[size].adornment);
  return (
    <FieldFrame {...frame} fieldId={id} disabled={field.disabled} alignTop={field.multiline}>
      {startAdornment && <span className={adornmentLook}>{startAdornment}</span>}
      <Control {...field} shared={shared} look={joinClasses(look, fieldClassName)} />
      {endAdornment && <span className={adornmentLook}>{endAdornment}</span>}
    </FieldFrame>
  );
}

type ControlProps = (InputProps | TextAreaProps) & { shared: object; look?: string };

function Control({ shared, look, ...field }: ControlProps) {
  if (field.multiline) {
    const { multiline: _, ...area } = field;
    // A minimum height in `fieldClassName`, which is part of `look`, replaces the default: with
    // "min-h-40" only "resize-none" is added.
    const height = look?.includes('min-h-') ? 'resize-none' : 'min-h-[100px] resize-none';
    return <textarea {...area} {...shared} className={joinClasses(look, height)} />;
  }
  const { multiline: _, ...input } = field;
  return <input {...input} {...shared} className={look} />;
}
