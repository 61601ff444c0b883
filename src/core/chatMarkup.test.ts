/*
 * Checks how special chat messages are written as bracketed tokens and read back, how they are
 * shortened to previews, and how addresses of uploaded media are treated. The encoders and parsers
 * come from two modules, and the tests combine them, since a reply wraps any other kind of
 * message. Tokens typed by hand must give either clean values or null, in which case the message
 * is shown as ordinary text.
 */
import { describe, expect, it, vi } from 'vitest';
import * as rules from '#rules/chatMarkup.ts';
import * as markup from './chatMarkup.ts';
import * as media from './hostMedia.ts';

// Runs before the imports, so the hosts are set even for a module that reads them while it loads.
vi.hoisted(() => vi.stubEnv('VITE_UPLOAD_HOSTS', 'up.example.ir, localhost'));

/**
 * Host and folder both matter: the image parser refuses the same kind of token with another host
 * or another folder.
 */
const file = 'https://up.example.ir/Nuvaro/chat_upload/a.bin';
const id = '0b7c1a52-93a4-4a8e-9d3b-0123456789ab';

describe('round trips', () => {
  // Lengths become whole seconds and at least 1: 0.4 gives 1 and 12.6 gives 13. The song's name
  // contains `|` and `]`, which also delimit the token, so it survives only if it is escaped. A
  // blank name becomes `music` and a blank cover is left out.
  it.each([
    [markup.encodeChatImage(` ${file.replace('https', 'http')} `), markup.parseChatImage, { url: file }],
    [markup.encodeChatVideo(file), markup.parseChatVideo, { url: file }],
    [markup.encodeChatVoice(file, 0.4), markup.parseChatVoice, { url: file, durationSec: 1 }],
    [markup.encodeChatVoice(file, 12.6), markup.parseChatVoice, { url: file, durationSec: 13 }],
    [
      markup.encodeChatMusic(file, 90, 'آهنگ | ۱].mp3', file),
      markup.parseChatMusic,
      { url: file, durationSec: 90, fileName: 'آهنگ | ۱].mp3', coverUrl: file },
    ],
    [
      markup.encodeChatMusic(file, 1, ' ', ' '),
      markup.parseChatMusic,
      { url: file, durationSec: 1, fileName: 'music' },
    ],
    [rules.encodeRoomInvite({ roomId: 'r' }), rules.parseRoomInvite, { roomId: 'r' }],
    [
      rules.encodeRoomInvite({ roomId: 'r', gameSlug: 'chess', gameName: 'شطرنج' }),
      rules.parseRoomInvite,
      { roomId: 'r', gameSlug: 'chess', gameName: 'شطرنج' },
    ],
  ])('%s', (body, parse, expected) => {
    expect(parse(body)).toEqual(expected);
    // Each token must also pass unchanged through a reply that wraps it.
    expect(rules.parseChatReply(rules.encodeChatReply(id, 'قبلی', body))).toEqual({
      replyToId: id,
      preview: 'قبلی',
      body,
    });
  });
});

describe('tokens from other hands', () => {
  const folder = 'https://up.example.ir/Nuvaro/chat_upload';
  // `%E0%A4%A` is an incomplete escape that `decodeURIComponent` throws on, so the name is kept as
  // it was written. The cover is the last part and may itself contain a bar. `%20` decodes to a
  // blank name, which makes the gift invalid.
  it.each([
    ['a third host', markup.parseChatImage, `[CHAT_IMAGE:https://evil.example/Nuvaro/chat_upload/a]`, null],
    ['another folder', markup.parseChatImage, '[CHAT_IMAGE:https://up.example.ir/x/a]', null],
    [
      'a script address',
      markup.parseChatImage,
      '[CHAT_IMAGE:javascript:alert(1)//Nuvaro/chat_upload/]',
      null,
    ],
    ['text around it', markup.parseChatImage, `[CHAT_IMAGE:${file}] hi`, null],
    ['no length', markup.parseChatVoice, `[CHAT_VOICE:${file}]`, { url: file, durationSec: 1 }],
    ['a broken length', markup.parseChatVoice, `[CHAT_VOICE:${file}|abc]`, { url: file, durationSec: 1 }],
    [
      'an empty name',
      markup.parseChatMusic,
      `[CHAT_MUSIC:${file}|0|]`,
      { url: file, durationSec: 1, fileName: 'موزیک' },
    ],
    ['two parts of music', markup.parseChatMusic, `[CHAT_MUSIC:${file}|3]`, null],
    [
      'a cover with a bar',
      markup.parseChatMusic,
      `[CHAT_MUSIC:${file}|3|%E0%A4%A|${folder}/a|b]`,
      { url: file, durationSec: 3, fileName: '%E0%A4%A', coverUrl: `${folder}/a|b` },
    ],
    ['a gift id with a dash', rules.parseItemGift, '[ITEM_GIFT:a-b|x]', null],
    ['a gift without id', rules.parseItemGift, '[ITEM_GIFT:|x]', null],
    ['a gift without name', rules.parseItemGift, '[ITEM_GIFT:a|%20]', null],
    ['a gift without a bar', rules.parseItemGift, '[ITEM_GIFT:ab]', null],
    ['a gift', rules.parseItemGift, '[ITEM_GIFT:disc_1|%D8%A2]', { itemId: 'disc_1', itemName: 'آ' }],
    ['an empty invitation', rules.parseRoomInvite, '[ROOM_INVITE:]', null],
    ['a short reply id', rules.parseChatReply, `[CHAT_REPLY:${id.slice(1)}|x]\nhi`, null],
    ['an empty reply', rules.parseChatReply, `[CHAT_REPLY:${id}|x]\n`, null],
  ])('%s', (_name, parse, body, expected) => {
    expect(parse(body)).toEqual(expected);
  });
});

describe('previews', () => {
  it('cut at eighty characters, never inside an emoji', () => {
    expect(rules.truncatePreview('x'.repeat(80))).toHaveLength(80);
    // The ellipsis counts too: 79 characters and the sign make 80.
    expect(rules.truncatePreview('x'.repeat(81))).toBe(`${'x'.repeat(79)}…`);
    // Each emoji takes two UTF-16 units, so this has 82. A cut after 79 would leave half of the
    // first emoji; that half is dropped as well, and 78 characters and the ellipsis remain.
    const split = `${'x'.repeat(78)}😀😀`;
    expect(rules.truncatePreview(split)).toBe(`${'x'.repeat(78)}…`);
    expect(rules.parseChatReply(rules.encodeChatReply(id, split, 'a'))?.preview).toBe(`${'x'.repeat(78)}…`);
    // `encodeURIComponent` throws on half a surrogate pair, so it has to be replaced by U+FFFD
    // first, which is `%EF%BF%BD` in UTF-8.
    expect(markup.encodeChatMusic(file, 1, '\ud83d')).toContain('%EF%BF%BD');
  });

  // An image from a foreign host is shown as typed and counts as plain text. The empty invitation
  // is also shown as typed, yet does not count as plain.
  it.each([
    ['[ROOM_INVITE:r]', 'دعوت به بازی', false],
    ['[ROOM_INVITE:]', '[ROOM_INVITE:]', false],
    ['[ITEM_GIFT:a|b]', 'آیتم b', false],
    [`[CHAT_VOICE:${file}|3]`, 'ویس', false],
    ['[CHAT_IMAGE:https://evil.example/a]', '[CHAT_IMAGE:https://evil.example/a]', true],
    [' \n ', 'پیام', false],
    ['a\n\nb', 'a b', true],
  ])('%s', (body, preview, isPlain) => {
    const reply = rules.encodeChatReply(id, 'x', body);
    // The preview of a reply shows its own body, not the message that it quotes.
    expect([markup.getMessagePreview(body), markup.getMessagePreview(reply)]).toEqual([preview, preview]);
    expect(markup.isPlainTextMessage(reply)).toBe(isPlain);
  });
});

describe('host media', () => {
  // Only links to a configured host change to https, and they keep their port; `localhost` stays
  // on http.
  it.each([
    [' http://up.example.ir/a ', 'https://up.example.ir/a'],
    ['http://up.example.ir:8080/a', 'https://up.example.ir:8080/a'],
    ['http://localhost:4100/a', 'http://localhost:4100/a'],
    ['http://other.example/a', 'http://other.example/a'],
    [' x ', 'x'],
  ])('secures %s', (link, secured) => expect(media.secureHostMediaUrl(link)).toBe(secured));

  it('asks for thumbnails of uploads only, in sane sizes', () => {
    // The width 5 is raised to 16, the height 20.4 is rounded to 20 and the quality 95 is lowered
    // to 90.
    const address = media.getThumbnailUrl('http://up.example.ir/a b', 5, 20.4, 95);
    expect(address).toBe('/api/uploads/image?url=https%3A%2F%2Fup.example.ir%2Fa+b&w=16&h=20&q=90');
    expect(media.getThumbnailUrl('https://other.example/a')).toBe('https://other.example/a');
  });

  it('keeps every avatar once', () => {
    // `b` moves to the front instead of appearing twice, and the blank entry disappears.
    expect(media.withNewPrimaryAvatar('a,b, ,c', 'b')).toBe('b,a,c');
    expect(media.getPrimaryAvatar(null)).toBeNull();
    expect(media.getAvatarPreviewUrl('')).toBeNull();
  });
});
