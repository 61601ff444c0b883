/*
 * Checks how skin ids and shop items lead to models: known ids get their own, others the default
 * body, and item names map to an id or null.
 */
import { describe, expect, it } from 'vitest';
import { skinIdOfItem, skinPreviewSubjects, tableArenaSkinIds } from '#rules/characterSkins.ts';
import { allSkinModelUrls, defaultSkinModelUrl, skinModelUrl } from './skinModels.ts';

it('every skin of the shop has a model of its own', () => {
  const urls = tableArenaSkinIds.map(skinModelUrl);
  expect(urls).toEqual(allSkinModelUrls());
  // A skin without a model would fall back to the default address and shrink the set; 16 needs 15
  // distinct skin models besides the default.
  expect(new Set([...urls, defaultSkinModelUrl]).size).toBe(16);
});

it.each([null, undefined, '', 'unknown'])('the skin %s is the default body', (skin) => {
  expect(skinModelUrl(skin)).toBe(defaultSkinModelUrl);
});

describe('the skin of an item', () => {
  it.each([
    ['table_arena_skin_fireman', 'fireman'],
    ['fireman', 'fireman'],
    ['table_arena_skin_unknown', null],
    ['table_arena_skin_default', null],
    ['chess_skin_marble', null],
    ['', null],
  ])('%s: %s', (item, skin) => expect(skinIdOfItem(item)).toBe(skin));

  // The default character has no skin id; the others follow in the order of the id list.
  it('shop pictures begin with the default character', () => {
    const [first, ...others] = skinPreviewSubjects();
    expect(first).toMatchObject({
      id: 'table_arena_skin_default',
      fileName: 'table_arena_skin_default.png',
      skinId: null,
    });
    expect(others.map(({ skinId }) => skinId)).toEqual(tableArenaSkinIds);
  });
});
