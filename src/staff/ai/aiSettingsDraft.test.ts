/*
 * Checks how the settings form is read for saving and how it is compared with the stored
 * connection. Each row changes some fields of a form made from the same stored settings. Reading
 * gives either a settings object or an error text, so the tests tell the two apart by type.
 */
import { expect, test } from 'vitest';
import { aiReplyDefaults } from '#rules/administrativeDefaults.ts';
import type { AiChatSettings } from '#rules/records/staffContent.ts';
import {
  type AiChatSettingsDraft,
  aiSettingsToForm,
  isConnectionChanged,
  needsNewKey,
  readAiSettings,
} from './aiSettingsDraft.ts';

/**
 * The key is a mask here; left as it is in the form, it counts as unchanged.
 */
const saved: AiChatSettings = { ...aiReplyDefaults, baseUrl: 'https://gateway/v1', apiKey: '••••••••1234' };
const typed = (change: Partial<AiChatSettingsDraft>) => ({ ...aiSettingsToForm(saved), ...change });

test.each<[Partial<AiChatSettingsDraft>, object | RegExp]>([
  [{ baseUrl: ' https://gateway/v1 ' }, { baseUrl: 'https://gateway/v1', apiKey: '••••••••1234' }],
  [{ replyDelayMinSeconds: '' }, { replyDelayMinSeconds: 0 }],
  [{ maxBotRepliesPerRoom: '2147483647' }, { maxBotRepliesPerRoom: 2_147_483_647 }],
  [{ model: ' ', baseUrl: '' }, /مدل/],
  [{ baseUrl: 'ftp://gateway' }, /Base URL/],
  [{ baseUrl: '/v1' }, /Base URL/],
  [{ systemPrompt: '\n' }, /پرامپت/],
  [{ replyDelayMinSeconds: '61' }, /^حداقل/],
  [{ replyDelayMaxSeconds: 'x' }, /^حداکثر تأخیر باید بین/],
  [{ replyDelayMinSeconds: '10', replyDelayMaxSeconds: '5' }, /مساوی/],
  [{ maxBotRepliesPerRoom: ' ' }, /^سقف/],
  [{ maxBotRepliesPerRoom: '2.5' }, /^سقف/],
  [{ maxBotRepliesPerRoom: '-1' }, /^سقف/],
  [{ maxBotRepliesPerRoom: '2147483648' }, /^سقف/],
])('the change %j gives %s', (change, result) => {
  // The upper limit is tried from both sides: 2147483647 replies pass, 2147483648 do not.
  const settings = readAiSettings(typed(change), true);
  if (result instanceof RegExp) expect(settings).toMatch(result);
  else expect(settings).toMatchObject(result);
});

test.each([
  [false, ' ', undefined],
  [false, 'sk-new', 'sk-new'],
  [true, '', ''],
])('with the stored settings known: %s, the key field "%s" saves %s', (isKnown, apiKey, sent) => {
  const settings = readAiSettings(typed({ apiKey }), isKnown);
  expect(settings).toHaveProperty('model');
  // An error text would make the left side false, which equals none of the expected values, so
  // undefined really stands for settings without a key.
  expect(typeof settings === 'object' && settings.apiKey).toBe(sent);
});

test.each<[Partial<AiChatSettingsDraft>, boolean]>([
  [{ baseUrl: ' https://gateway/v1// ' }, false],
  [{ systemPrompt: 'x' }, false],
  [{ model: 'other' }, true],
  [{ apiKey: 'sk-new' }, true],
])('after %j the connection is a new one: %s', (change, isNew) => {
  // Spaces around the address and slashes at its end make no new connection.
  expect(isConnectionChanged(typed(change), saved)).toBe(isNew);
});

test.each<[Partial<AiChatSettingsDraft>, boolean]>([
  [{ baseUrl: ' https://gateway:443/v2/chat ' }, false],
  [{ baseUrl: 'http://gateway/v1' }, true],
  [{ baseUrl: 'https://gateway:8443/v1' }, true],
  [{ baseUrl: 'https://other/v1' }, true],
  [{ baseUrl: 'https://other/v1', apiKey: 'sk-new' }, false],
])('after %j the key has to be typed again: %s', (change, isNeeded) => {
  // The origin decides: port 443 is the default for https, so the first row keeps its key despite
  // another path, while another scheme, port or host asks for it again.
  expect(needsNewKey(typed(change), saved)).toBe(isNeeded);
});
