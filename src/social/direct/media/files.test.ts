/*
 * Checks how files are classified by name, type and size, and how covers are found in audio files
 * built byte by byte. Small helpers make letters and numbers, `frame` and `box` wrap content with
 * its size, and `id3` and `m4a` give whole files. The pictures are just a signature and a few
 * bytes, which is enough because the reader does not decode them.
 */
import { expect, test } from 'vitest';
import { readAudioCoverArt } from './audioCoverArt.ts';
import { classifyFile } from './fileKinds.ts';

const mebibyte = 1024 * 1024;
const video = { refusal: 'حجم ویدیو نباید بیشتر از ۲۰ مگابایت باشد.' };
const music = { refusal: 'حجم موزیک نباید بیشتر از ۱۰ مگابایت باشد.' };

// Sizes are in MiB. The 15 MiB file is within the video limit of 20 but over the music limit of
// 10, and since its name and type match both kinds, the music limit refuses it.
test.each([
  ['clip.mp4', 'video/mp4', 25, video],
  ['photo.png', 'image/png', 25, { kind: 'image' }],
  ['photo.png', 'image/png', 41, { refusal: 'حجم عکس برای آپلود خیلی زیاد است.' }],
  ['SONG.MP3', '', 5, { kind: 'music' }],
  // Type and name disagree.
  ['clip.ogg', 'video/webm', 5, { kind: 'video' }],
  ['clip.ogg', 'video/webm', 15, music],
  ['program.exe', 'application/x-msdownload', 1, { refusal: 'فقط عکس، ویدیو یا موزیک قابل ارسال است.' }],
])('%s (%s) of %i MiB', (name, type, size, expected) => {
  expect(classifyFile({ name, type, size: size * mebibyte })).toEqual(expected);
});

const jpeg = [0xff, 0xd8, 0xff, 0xe0, 1, 2, 3];
const png = [0x89, 0x50, 0x4e, 0x47, 1, 2, 3];
const letters = (text: string) => [...text].map((letter) => letter.charCodeAt(0));
const uint32 = (value: number) => [24, 16, 8, 0].map((shift) => (value >> shift) & 255);
/**
 * The size is written with eight bits per byte, yet it also serves version 4: below 128 both
 * notations are equal, and the picture frame holds 21 bytes.
 */
const frame = (id: string, content: number[]) => [
  ...letters(id),
  ...uint32(content.length),
  0,
  0,
  ...content,
];
/**
 * The tag's size is split into two groups of seven bits, which is enough for content of up to
 * 16383 bytes.
 */
const id3 = (version: number, flags: number, content: number[]) => [
  ...letters('ID3'),
  ...[version, 0, flags, 0, 0, content.length >> 7, content.length & 127],
  ...content,
];
/**
 * Unlike a frame's size, a box's size counts its own 8 header bytes.
 */
const box = (type: string, content: number[]) => [
  ...uint32(content.length + 8),
  ...letters(type),
  ...content,
];
/**
 * Fourteen bytes stand before the image, so the reader has to search for the signature.
 */
const picture = frame('APIC', [0, ...letters('image/jpeg'), 0, 3, 0, ...jpeg]);
const ilst = box('ilst', box('covr', box('data', [...uint32(14), ...uint32(0), ...png])));
const m4a = [
  ...box('ftyp', letters('M4A ')),
  ...box('moov', [...box('mvhd', [0, 0]), ...box('udta', box('meta', [...uint32(0), ...ilst]))]),
];

// The extended header gives its size as 6 without its own four bytes, so the first frame starts at
// 10 + 6 + 4 = 20. Cutting one byte off the file makes the frame reach past the end, which yields
// no cover.
test.each<[string, number[], string | null, number[]]>([
  ['ID3 version 3', id3(3, 0, [...frame('TIT2', [1, 2]), ...picture]), 'image/jpeg', jpeg],
  ['ID3 version 4', id3(4, 0, picture), 'image/jpeg', jpeg],
  ['an extended header', id3(3, 0x40, [...uint32(6), 0, 0, 0, 0, 0, 0, ...picture]), 'image/jpeg', jpeg],
  ['M4A', m4a, 'image/png', png],
  ['a frame that is cut off', id3(3, 0, picture).slice(0, -1), null, []],
  ['padding only', id3(3, 0, Array(40).fill(0)), null, []],
  ['no tag', [0xff, 0xfb, ...jpeg], null, []],
])('cover of a file with %s', async (_name, bytes, type, content) => {
  const cover = await readAudioCoverArt(new Blob([new Uint8Array(bytes)]));
  expect(cover?.type ?? null).toBe(type);
  expect([...new Uint8Array((await cover?.arrayBuffer()) ?? [])]).toEqual(content);
});
