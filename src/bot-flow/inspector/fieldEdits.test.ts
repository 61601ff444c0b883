/*
 * Tests the pure helpers behind the inspector's fields: adding tokens to text, guarding the last
 * allowed place of a trigger, and building the option lists.
 */
import { expect, test } from 'vitest';
import {
  allowPlace,
  appendToken,
  appendTokenToLastLine,
  conditionOptions,
  matchOptions,
} from './fieldEdits.ts';

// A space is added only after text that does not already end in whitespace; a line break counts as
// whitespace, so the token then starts the new line.
test.each([
  ['', '/name-user'],
  ['سلام', 'سلام /name-user'],
  ['سلام ', 'سلام /name-user'],
  ['سلام\n', 'سلام\n/name-user'],
])('a token is set apart from the text before it: %j', (text, expected) => {
  expect(appendToken(text, '/name-user')).toBe(expected);
});

// A missing list and an empty one both become a list with just the token.
test.each([
  [undefined, ['/bio-user']],
  [[], ['/bio-user']],
  [
    ['یک', 'دو'],
    ['یک', 'دو /bio-user'],
  ],
])('in a list it goes to the last line: %j', (texts, expected) => {
  expect(appendTokenToLastLine(texts, '/bio-user')).toEqual(expected);
});

// A place left out counts as allowed. The null rows are those where the other place is already
// false, so forbidding this one would leave none.
test.each([
  [{}, 'onlyInLobby', false, { onlyInLobby: false }],
  [{ onlyInLobby: true, onlyInGame: true }, 'onlyInGame', false, { onlyInGame: false }],
  [{ onlyInGame: false }, 'onlyInLobby', false, null],
  [{ onlyInLobby: false, onlyInGame: true }, 'onlyInGame', false, null],
  [{ onlyInLobby: false }, 'onlyInLobby', true, { onlyInLobby: true }],
] as const)('a trigger keeps a place where it acts: %j, %s %s', (places, place, isAllowed, expected) => {
  expect(allowPlace(places, place, isAllowed)).toEqual(expected);
});

// The 7 is the number of conditions offered to new nodes and changes with editorConditions. An
// older condition adds one disabled entry in front of them.
test('what older documents hold is offered only while a node holds it', () => {
  expect(matchOptions('regex').map(({ value }) => value)).toContain('regex');
  expect(matchOptions('ai').map(({ value }) => value)).toEqual(['contains', 'exact', 'ai']);
  expect(conditionOptions('me.isReady')).toHaveLength(7);
  const [first, ...others] = conditionOptions('mentionsMe');
  expect(first).toEqual({ value: 'mentionsMe', label: 'اسم من در پیام است (شرط قدیمی)', disabled: true });
  expect(others).toEqual(conditionOptions('me.isReady'));
});
