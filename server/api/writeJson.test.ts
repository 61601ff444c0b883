/*
 * Checks that JSON written in pieces parses back to the same data, with upload URLs moved to the
 * client's origin.
 */
import { expect, test } from 'vitest';
import { storedUploadUrl } from '../files/origin.ts';
import { writeJson } from './writeJson.ts';

const list = (length: number, folder = storedUploadUrl('')) =>
  Array.from({ length }, (_, index) => ({
    name: 'سارا',
    url: `${folder}${index}.png`,
    friends: [[index], []],
  }));
const shownFolder = 'https://here/uploads/Nuvaro/';

// Lengths sit around the piece size of 25: 26 gives pieces of 25 and 1, 51 gives 25, 25 and 1.
test.each([0, 1, 25, 26, 50, 51, 1000])(
  'a list of %i items is complete, alone and in an object',
  (length) => {
    const shown = list(length, shownFolder);
    const read = (value: unknown) => JSON.parse(writeJson(value, 'https://here').toString());
    expect(read(list(length))).toEqual(shown);
    const page = {
      none: undefined,
      'a "name"': null,
      friends: list(length),
      requests: { sent: list(length) },
    };
    expect(read(page)).toEqual({ 'a "name"': null, friends: shown, requests: { sent: shown } });
    expect(read([list(length), 'x'])).toEqual([shown, 'x']);
  },
);
