/*
 * Checks download names for plain labels, Persian text, addresses and labels that leave little or
 * nothing to use.
 */
import { expect, test } from 'vitest';
import { exportFileName } from './exportFileName.ts';

test('a download is named after its model', () => {
  // '!!!' collapses to one underscore, which is not empty, so 'model' does not step in; 'people/'
  // loses everything up to its slash and does get it.
  const names = [
    ['sample_gta_character', 'sample_gta_character_rigged.glb'],
    ['کاراکتر اصلی بازی', 'کاراکتر_اصلی_بازی_rigged.glb'],
    ['https://files.example/people/hero.GLTF', 'hero_rigged.glb'],
    ['!!!', '__rigged.glb'],
    ['', 'model_rigged.glb'],
    ['people/', 'model_rigged.glb'],
  ];
  for (const [label, name] of names) expect(exportFileName(label!)).toBe(name);
});
