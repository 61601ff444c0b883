/**
 * The dialog's frame as three SVGs that join without a seam. Without a `viewBox` they are laid out at their displayed
 * size, so that corners and borders keep their shape at any width.
 */
const rim = '#0d3765';
const blue = { light: '#56b4ff', face: '#2f8be6', foot: '#1d6bc4' };
const paper = { top: '#fffaf0', bottom: '#fdebcd' };
/** Width of the blue border around the panel. */
const margin = 10;

function picture(shapes: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="100%" height="100%">${shapes}</svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/** A vertical gradient; `length` is its height in pixels, by default that of the shape. */
function gradient(id: string, top: string, bottom: string, length?: number): string {
  const span = length ? `gradientUnits="userSpaceOnUse" y2="${length}"` : 'y2="1"';
  return `<linearGradient id="${id}" x2="0" ${span}><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`;
}

interface Box {
  /** Attributes for height and place. Edges outside the picture leave no seam. */
  area?: string;
  /** What is cut off, as in the CSS function inset(). */
  cut?: string;
  fill: string;
}

/** Cut to size, because Chrome drew no shapes with a width like `calc(100% - 6px)` until 2025. */
const box = ({ area = 'height="100%"', cut, fill }: Box) =>
  `<rect width="100%" ${area} fill="${fill}"${cut ? ` style="clip-path:inset(${cut})"` : ''}/>`;

export const dialogFrameImages = {
  top: picture(
    [
      gradient('face', blue.light, blue.face, 50),
      box({ area: 'height="99" rx="26"', fill: rim }),
      box({ area: 'height="99"', cut: '3px 3px 0 round 23px', fill: '#b5e3ff' }),
      box({ area: 'height="99"', cut: '6px 3px 0 round 22px', fill: 'url(#face)' }),
      box({ area: 'height="99"', cut: '9px 11px 76px round 12px / 7px', fill: '#fff3' }),
    ].join(''),
  ),
  middle: picture(
    [
      gradient('face', blue.face, blue.foot),
      gradient('paper', paper.top, paper.bottom),
      box({ fill: rim }),
      box({ cut: '-1px 3px', fill: 'url(#face)' }),
      box({ cut: `0 ${margin - 3}px round 19px`, fill: '#1959a6' }),
      box({ cut: `3px ${margin}px 2px round 16px`, fill: 'url(#paper)' }),
    ].join(''),
  ),
  bottom: picture(
    [
      gradient('face', blue.foot, '#175aa8', 14),
      box({ area: 'y="-79" height="99" rx="20"', fill: rim }),
      box({ area: 'y="-79" height="99"', cut: '0 3px 3px round 17px', fill: '#114784' }),
      box({ area: 'y="-79" height="99"', cut: '0 3px 8px round 17px', fill: 'url(#face)' }),
    ].join(''),
  ),
};
