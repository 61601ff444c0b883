/*
 * Runs client text through readMessageText and compares what would be stored. The first table puts
 * a gift token behind spaces, line breaks and reply headers, and each variant must be refused. The
 * second pairs a message with the text it answers.
 */
import { expect, test } from 'vitest';
import { getMessageBody, parseItemGift } from '#rules/chatMarkup.ts';
import { readMessageText } from './messageText.ts';

const id = '0b7c1a52-93a4-4a8e-9d3b-0123456789ab';
const gift = '[ITEM_GIFT:football_disc_blue_star|x]';

// Room chat, direct chat, edits and bots all store what this function returns.
test.each([
  gift,
  ` \n${gift}`,
  `[CHAT_REPLY:${id}|x]\n${gift}`,
  `[CHAT_REPLY: ${id}|x]\n${gift}`,
  `[CHAT_REPLY:\n${id} \t|x]${gift}`,
  `[chat_reply:${id}|x]\n${gift}`,
  `[CHAT_REPLY:${id}|x]\n\n \n${gift}`,
  `[CHAT_REPLY:${id}|x]\n[CHAT_REPLY:${id}|x]\n${gift}`,
])('nobody forges a gift with %j', (message) => {
  expect(() => readMessageText(message)).toThrow('هدیه');
});

// A preview is cut by length: 90 letters become 79 and an encoded ellipsis, 80 characters in all.
test.each([
  [`[CHAT_REPLY: ${id} | y ]\n بیا `, 'سلام', `[CHAT_REPLY:${id}|${encodeURIComponent('سلام')}]\nبیا`],
  [`[CHAT_REPLY:${id}|y]\nبیا`, 'x'.repeat(90), `[CHAT_REPLY:${id}|${'x'.repeat(79)}%E2%80%A6]\nبیا`],
  [`[CHAT_REPLY:${id}|y]\nبیا`, `[CHAT_REPLY:${id}|x]\na\nb`, `[CHAT_REPLY:${id}|a%20b]\nبیا`],
  [`[CHAT_REPLY:${id}|y]\nبیا`, gift, `[CHAT_REPLY:${id}|${encodeURIComponent('آیتم x')}]\nبیا`],
  [`[CHAT_REPLY:${id}|y]\nبیا`, undefined, `[CHAT_REPLY:${id}|]\nبیا`],
  ['[CHAT_REPLY:x|y]\nبیا', 'سلام', '[CHAT_REPLY:x|y]\nبیا'],
])('%j to %j is stored as every reader understands it', (message, answered, stored) => {
  // Ids other than the known one answer 'x', so the last row would store that preview if its
  // header were parsed.
  const read = (text: string) => readMessageText(text, (messageId) => (messageId === id ? answered : 'x'));
  expect(read(message)).toBe(stored);
  expect(read(stored)).toBe(stored);
  expect(parseItemGift(getMessageBody(stored))).toBeNull();
});
