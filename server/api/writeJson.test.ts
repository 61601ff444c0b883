import { expect, test } from 'vitest';
import { storedUploadUrl } from '../files/origin.ts';
import { writeJson } from './writeJson.ts';

test.each([0, 1, 25, 26, 50, 51, 1000])('a list of %i items is complete', (length) => {
  const item = (index: number, url: string) => ({ index, name: 'سارا', url, friends: [[index], []] });
  const list = Array.from({ length }, (_, index) => item(index, storedUploadUrl(`${index}.png`)));
  const shown = list.map(({ index }) => item(index, `https://here/uploads/Nuvaro/${index}.png`));
  expect(JSON.parse(writeJson(list, 'https://here').toString())).toEqual(shown);
});
