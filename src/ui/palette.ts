/*
 * Holds the colours of raised buttons and panels and turns one set of them into CSS variables. A
 * component picks an entry of `buttonPalette` or takes `panelPalette`, passes it to `raisedStyle`
 * and spreads the result into its `style`. The variables are inherited, so elements inside can
 * read them too. `buttonDepth` is kept as a number because callers calculate with it.
 */
import type { CSSProperties } from 'react';

export interface RaisedColors {
  /** Vertical gradient: stops at 0 %, 48 % and 100 %. */
  face: readonly [string, string, string];
  border: string;
  /** Colour of the visible side below the face. */
  depth: string;
  topInset: string;
  bottomInset: string;
  gloss: string;
  specular: string;
}

/**
 * White at the given opacity: `white(70)` gives `rgb(255 255 255 / 70%)`.
 */
const white = (percent: number) => `rgb(255 255 255 / ${percent}%)`;

/**
 * `satisfies` checks every entry against `RaisedColors` but keeps the literal keys, from which
 * `ButtonColor` is derived. A new colour added here therefore extends that type by itself.
 */
export const buttonPalette = {
  black: {
    face: ['#6e6e6e', '#4c4c4c', '#3b3b3b'],
    border: '#050505',
    depth: '#1a1a1a',
    topInset: white(70),
    bottomInset: white(10),
    gloss: 'rgb(224 224 224 / 25%)',
    specular: white(95),
  },
  green: {
    face: ['#4fc448', '#32a02c', '#248a1f'],
    border: '#061408',
    depth: '#134210',
    topInset: white(70),
    bottomInset: white(10),
    gloss: 'rgb(206 255 198 / 35%)',
    specular: white(95),
  },
  yellow: {
    face: ['#ffd84a', '#f5b820', '#e8a010'],
    border: '#3d2200',
    depth: '#b07800',
    topInset: white(75),
    bottomInset: white(30),
    gloss: 'rgb(255 250 214 / 35%)',
    specular: white(95),
  },
  blue: {
    face: ['#4eb0ff', '#2b86e8', '#1a6fd0'],
    border: '#061830',
    depth: '#0e4a8a',
    topInset: white(75),
    bottomInset: white(30),
    gloss: 'rgb(214 238 255 / 35%)',
    specular: white(95),
  },
  blueGray: {
    face: ['#8aa0b8', '#6b8299', '#546b82'],
    border: '#1a2836',
    depth: '#3a4d61',
    topInset: white(70),
    bottomInset: white(10),
    gloss: 'rgb(226 238 250 / 30%)',
    specular: white(90),
  },
  red: {
    face: ['#ff6b6b', '#e83b3b', '#c92222'],
    border: '#3a0808',
    depth: '#8a1515',
    topInset: white(75),
    bottomInset: white(30),
    gloss: 'rgb(255 222 222 / 35%)',
    specular: white(95),
  },
} satisfies Record<string, RaisedColors>;

export type ButtonColor = keyof typeof buttonPalette;

/**
 * Two of the colours are `transparent` rather than left out, since `raisedStyle` sets all the
 * variables and the interface requires each field.
 */
export const panelPalette: RaisedColors = {
  face: ['#c5d1e3', '#acbacf', '#93a4bd'],
  border: '#1e2a3a',
  depth: '#6d7d94',
  topInset: white(70),
  bottomInset: 'transparent',
  gloss: white(35),
  specular: 'transparent',
};

/** Height of the visible side below a raised face, in pixels. */
export const buttonDepth = 4;
export const raisedBorder = 3;

/** CSS variables for the "raised" classes. */
export function raisedStyle({ face, ...colors }: RaisedColors): CSSProperties {
  // The first and last colours need no position, as CSS puts them at 0 % and 100 %. The cast is
  // needed because `CSSProperties` does not know custom properties.
  return {
    '--raised-face': `linear-gradient(${face[0]}, ${face[1]} 48%, ${face[2]})`,
    '--raised-border': colors.border,
    '--raised-depth': colors.depth,
    '--raised-top-inset': colors.topInset,
    '--raised-bottom-inset': colors.bottomInset,
    '--raised-gloss': colors.gloss,
    '--raised-specular': colors.specular,
  } as CSSProperties;
}
