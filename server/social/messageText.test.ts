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

test.each([
  [`[CHAT_REPLY: ${id} | سلام ]\n بیا `, `[CHAT_REPLY:${id}|${encodeURIComponent('سلام')}]\nبیا`],
  [`[CHAT_REPLY:${id}|${'x'.repeat(5000)}]\nبیا`, `[CHAT_REPLY:${id}|${'x'.repeat(79)}%E2%80%A6]\nبیا`],
  ['[CHAT_REPLY:x|y]\nبیا', '[CHAT_REPLY:x|y]\nبیا'],
])('%j is stored as every reader understands it', (message, stored) => {
  expect(readMessageText(message)).toBe(stored);
  expect(readMessageText(stored)).toBe(stored);
  expect(parseItemGift(getMessageBody(stored))).toBeNull();
});
