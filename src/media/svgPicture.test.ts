/*
 * Pins down the pixel size chosen for an SVG and the rewriting of its root tag, using plain
 * strings without drawing anything.
 */
import { expect, it } from 'vitest';
import { resizeSvg, svgPixelSize } from './svgPicture.ts';

// For example, 480 by 88 at density 3 gives 1440 by 264, but on iOS only doubles to 960 by 176.
// 4000 by 1000 shrinks to 2048 by 512, keeping its proportions.
it.each([
  ['<svg/>', 2, false, [256, 256]],
  ['<svg width="24" height="24"/>', 3, false, [256, 256]],
  ['<svg viewBox="0 0 480, 88"/>', 3, false, [1440, 264]],
  ['<svg viewBox="0 0 480 88"/>', 3, true, [960, 176]],
  ['<svg width="100%" height="auto" viewBox="0 0 300 600"/>', 1, false, [300, 600]],
  ['<svg width="4000" height="1000"/>', 3, false, [2048, 512]],
  ['<svg width="300" height="300"/>', 0, false, [600, 600]],
])('%s at density %d', (svg, density, ios, size) => {
  expect(svgPixelSize(svg, density, ios)).toEqual(size);
});

it('gives the root a new size and leaves the drawing inside alone', () => {
  const bar = '<rect width="8" height="2" stroke-width="1"/>';
  expect(resizeSvg(`<?xml?><svg stroke-width="2" width="24px" height='12'>${bar}</svg>`, 256, 128)).toBe(
    `<?xml?><svg width="256" height="128" viewBox="0 0 24 12" stroke-width="2">${bar}</svg>`,
  );
});
