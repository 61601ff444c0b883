/*
 * Checks which handles splitMentions finds in a text and that it loses none of the text.
 */
import { expect, test } from 'vitest';
import { splitMentions } from './mentions.ts';

const handle = '100200300400';

// Persian and Arabic digits are expected back in ASCII, while a letter, digit or underscore
// touching the handle on either side rules it out.
test.each<[text: string, userIds: string[]]>([
  [`@${handle}`, [handle]],
  [`سلام @${handle}، خوبی؟`, [handle]],
  ['@۱۰۰۲۰۰۳۰۰۴۰۰ و (@١٠٠٢٠٠٣٠٠٤٠١)', [handle, '100200300401']],
  [`@${handle} @${handle}`, [handle, handle]],
  [`mail@${handle}`, []],
  [`با@${handle}`, []],
  [`@@${handle}`, []],
  [`_@${handle}`, []],
  [`@${handle}0`, []],
  [`@${handle}۰`, []],
  [`@${handle}م`, []],
  [`@${handle}_`, []],
  ['@10020030040', []],
])('%s mentions %j', (text, userIds) => {
  const parts = splitMentions(text);
  expect(parts.flatMap((part) => (typeof part === 'string' ? [] : [part.userId]))).toEqual(userIds);
  // Joining the parts must give the input again, with digits as they were written.
  expect(parts.map((part) => (typeof part === 'string' ? part : part.text)).join('')).toBe(text);
});
