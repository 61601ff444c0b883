/** Sizes and colours shared by text and select fields. */
export const fieldSizes = {
  sm: {
    box: 'min-h-10 rounded-[14px] px-3 gap-2',
    text: 'text-sm',
    adornment: 'text-base',
    label: 'text-xs mb-1.5',
  },
  md: {
    box: 'min-h-12 rounded-2xl px-3.5 gap-2.5',
    text: 'text-base',
    adornment: 'text-lg',
    label: 'text-sm mb-2',
  },
  lg: {
    box: 'min-h-14 rounded-[18px] px-4 gap-3',
    text: 'text-lg',
    adornment: 'text-xl',
    label: 'text-sm mb-2',
  },
} as const;

/**
 * Both tones need the same keys, because fields look up `fieldTones[tone].text` without a check.
 * `placeholder` repeats the colour in `text` without the `placeholder:` variant, which styles only
 * native placeholders, so change the two together.
 */
export const fieldTones = {
  light: {
    box: 'field-light',
    text: 'text-ink placeholder:text-ink/35',
    placeholder: 'text-ink/35',
    label: 'text-ink/70',
    hint: 'text-ink/50',
    chevron: 'text-ink/55',
  },
  dark: {
    box: 'field-dark',
    text: 'text-white placeholder:text-white/40',
    placeholder: 'text-white/40',
    label: 'text-white/90',
    hint: 'text-white/55',
    chevron: 'text-white/55',
  },
} as const;

/**
 * Taken from the keys above, so a new size becomes a valid prop value by itself.
 */
export type FieldSize = keyof typeof fieldSizes;
export type FieldTone = keyof typeof fieldTones;
