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
  inset: number;
  top?: number;
  height: number | string;
  radius?: number;
  fill: string;
  opacity?: number;
}

function box({ inset, top = 0, height, radius = 0, fill, opacity = 1 }: Box): string {
  const size = `width:calc(100% - ${2 * inset}px);height:${typeof height === 'number' ? `${height}px` : height}`;
  return `<rect x="${inset}" y="${top}" rx="${radius}" fill="${fill}" opacity="${opacity}" style="${size}"/>`;
}

export const dialogFrameImages = {
  top: picture(
    [
      gradient('face', blue.light, blue.face, 50),
      box({ inset: 0, height: 99, radius: 26, fill: rim }),
      box({ inset: 3, top: 3, height: 99, radius: 23, fill: '#b5e3ff' }),
      box({ inset: 3, top: 6, height: 99, radius: 22, fill: 'url(#face)' }),
      box({ inset: 11, top: 9, height: 14, radius: 12, fill: '#fff', opacity: 0.2 }),
    ].join(''),
  ),
  middle: picture(
    [
      gradient('face', blue.face, blue.foot),
      gradient('paper', paper.top, paper.bottom),
      box({ inset: 0, height: '100%', fill: rim }),
      box({ inset: 3, height: '100%', fill: 'url(#face)' }),
      box({ inset: margin - 3, height: '100%', radius: 19, fill: '#1959a6' }),
      box({ inset: margin, top: 3, height: 'calc(100% - 5px)', radius: 16, fill: 'url(#paper)' }),
    ].join(''),
  ),
  bottom: picture(
    [
      gradient('face', blue.foot, '#175aa8', 14),
      box({ inset: 0, top: -79, height: 99, radius: 20, fill: rim }),
      box({ inset: 3, top: -82, height: 99, radius: 17, fill: '#114784' }),
      box({ inset: 3, top: -87, height: 99, radius: 17, fill: 'url(#face)' }),
    ].join(''),
  ),
};
