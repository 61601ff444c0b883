/*
 * Pins down what the search form of a text folds together and what it keeps apart, with one table
 * row per rule. Code points are escaped because several of these letters look alike on screen.
 */
import { expect, test } from 'vitest';
import { normalizeSearchText } from './searchText.ts';

// Each row is title, input, expected result.
test.each([
  [
    'Arabic yeh and alef maksura',
    '\u0639\u0644\u064a \u0645\u0648\u0633\u0649',
    '\u0639\u0644\u06cc \u0645\u0648\u0633\u06cc',
  ],
  ['Arabic kaf', '\u0643\u062a\u0627\u0628', '\u06a9\u062a\u0627\u0628'],
  ['Persian and Arabic digits', '\u06f0\u06f3\u06f9 \u0660\u0663\u0669', '039 039'],
  [
    'runs of spaces and non-joiners',
    '  \u0645\u06cc\u200c\u0631\u0648\u0645 \u200c\n \u0645\u0646 ',
    '\u0645\u06cc \u0631\u0648\u0645 \u0645\u0646',
  ],
  ['presentation forms', '\ufefb', '\u0644\u0627'],
  ['upper case', 'READY', 'ready'],
  ['hamza and teh marbuta stay', '\u0623\u0629', '\u0623\u0629'],
])('%s', (_, text, folded) => expect(normalizeSearchText(text)).toBe(folded));
