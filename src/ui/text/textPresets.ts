/*
 * Named text styles, given either as class names or as an inline style. The level badge spreads
 * the outlined white style and adds its own size and spacing, so a change to the former reaches
 * both.
 */
import type { CSSProperties } from 'react';

/** A black outline made of text shadows: a stroke would show the joints between Persian letters. */
const outline = [
  ...[
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
    [1, 1],
    [1, -1],
    [-1, 1],
    [-1, -1],
  ].map(([x, y]) => `${x}px ${y}px 0 #000`),
  '0 3px 0 rgb(0 0 0 / 45%)',
].join(', ');

const outlinedWhite: CSSProperties = {
  fontFamily: 'var(--font-display)',
  fontWeight: 400,
  color: '#fff',
  textShadow: outline,
};

/**
 * With satisfies the entries are checked but the keys stay literal; a Record annotation would
 * widen TextPreset to string.
 */
export const textPresets = {
  body: { className: 'font-sans text-base text-ink' },
  title: { className: 'font-display text-xl font-bold' },
  dialogTitle: { className: 'font-display text-2xl font-bold' },
  outlinedWhite: { style: outlinedWhite },
  levelBadge: { style: { ...outlinedWhite, fontSize: 13, lineHeight: 1, letterSpacing: -0.5 } },
} satisfies Record<string, { className?: string; style?: CSSProperties }>;

export type TextPreset = keyof typeof textPresets;
