/*
 * Renders an element of the caller's choice with the look of a named preset. Classes are joined,
 * while styles are merged property by property with the caller's value winning, so a caller can
 * replace one property and keep the rest.
 */
import type { ComponentPropsWithoutRef, ElementType } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type TextPreset, textPresets } from './textPresets.ts';

type PresetTextProps<Tag extends ElementType> = {
  /** Tag name of the rendered element. */
  as?: Tag;
  preset?: TextPreset;
} & Omit<ComponentPropsWithoutRef<Tag>, 'as'>;

export function PresetText<Tag extends ElementType = 'span'>({
  as,
  preset = 'body',
  className,
  style,
  ...rest
}: PresetTextProps<Tag>) {
  const Element: ElementType = as ?? 'span';
  // The wider type allows presets that lack a class or a style to be read alike.
  const look: { className?: string; style?: object } = textPresets[preset];
  return (
    <Element
      {...rest}
      className={joinClasses(look.className, className)}
      style={look.style || style ? { ...look.style, ...style } : undefined}
    />
  );
}
