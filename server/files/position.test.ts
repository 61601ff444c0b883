/*
 * Builds small pictures and videos that hold a position, has it erased, and checks that the
 * coordinates are gone while length and other content stay. Coordinates are written either as the
 * number `degrees` or as the text `place`, and the checks search the raw bytes for both. Pictures
 * are changed in memory, videos in a file on disk. The last test sends such files through a
 * running server and examines what it hands back.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { signIn, startTestServer } from '../testPlayer.ts';
import { erasePicturePosition } from './picturePosition.ts';
import { eraseVideoPosition } from './videoPosition.ts';

/** Stands for a coordinate: found in a file, the file tells the position. */
const degrees = 0x12345678;
/**
 * Searches for both byte orders, as EXIF data may use either.
 */
const degreesIn = (file: Buffer) =>
  file.includes('12345678', 0, 'hex') || file.includes('78563412', 0, 'hex');

/** EXIF data with an orientation and a latitude. */
function exifData(isBigEndian: boolean): Buffer {
  // The first directory stands at 8 with two entries, at 10 and 22. The second entry points to the
  // GPS directory at 38, whose single entry at 40 points to three fractions at 60, 68 and 76.
  // Unwritten bytes stay zero, which also ends each directory.
  const data = Buffer.alloc(100);
  const put = (at: number, value: number, bytes: number) =>
    isBigEndian ? data.writeUIntBE(value, at, bytes) : data.writeUIntLE(value, at, bytes);
  const putEntry = (at: number, [tag, type, count, value]: [number, number, number, number]) => {
    put(at, tag, 2);
    put(at + 2, type, 2);
    put(at + 4, count, 4);
    // A value of type 3 has two bytes and stands at the front of its field of four. Written as
    // four bytes in big-endian order, the 6 would land in the back half and be read as 0.
    put(at + 8, value, type === 3 ? 2 : 4);
  };
  data.write(isBigEndian ? 'MM' : 'II');
  put(2, 42, 2);
  put(4, 8, 4);
  put(8, 2, 2);
  putEntry(10, [0x0112, 3, 1, 6]);
  putEntry(22, [0x8825, 4, 1, 38]);
  put(38, 1, 2);
  // Three fractions of 8 bytes make 24, too many for the entry itself, so it holds their offset,
  // 60.
  putEntry(40, [2, 5, 3, 60]);
  for (const at of [60, 68, 76]) {
    put(at, degrees, 4);
    put(at + 4, 1, 4);
  }
  return data;
}

function withExif(jpeg: Buffer, exif: Buffer): Buffer {
  // Start of a JPEG, then the marker, length and name of an EXIF segment. The length counts itself
  // and the name, 2 + 6 bytes, so 100 bytes of data give 108. The JPEG's own first two bytes are
  // dropped, as `head` brings them.
  const head = Buffer.from('ffd8ffe10000457869660000', 'hex');
  head.writeUInt16BE(exif.length + 8, 4);
  return Buffer.concat([head, exif, jpeg.subarray(2)]);
}

const plain = sharp({ create: { width: 30, height: 20, channels: 3, background: 'tomato' } });
const photo = async (isBigEndian = true) =>
  withExif(await plain.clone().jpeg().toBuffer(), exifData(isBigEndian));

/**
 * Sharp drops metadata unless told to keep it, so without `keepExif` the PNG and WebP would have
 * no position to erase.
 */
const reencoded = async () => sharp(await photo()).keepExif();

test.each<[string, () => Promise<Buffer>]>([
  ['a JPEG', photo],
  ['a JPEG of the other byte order', () => photo(false)],
  ['a PNG', async () => (await reencoded()).png().toBuffer()],
  ['a WebP', async () => (await reencoded()).webp().toBuffer()],
])('%s keeps its orientation, but not its position', async (_name, make) => {
  const file = await make();
  const { length } = file;
  expect(degreesIn(file)).toBe(true);
  expect(erasePicturePosition(file)).toBe(true);
  // The position is overwritten rather than cut out, so the length must not change.
  expect([degreesIn(file), file.length]).toEqual([false, length]);
  expect(await sharp(file).metadata()).toMatchObject({ width: 30, orientation: 6 });
  // Reading metadata does not decode the pixels, so this shows that the picture itself is still
  // readable.
  await sharp(file).raw().toBuffer();
  // The first run set the number of GPS entries to zero, so a second finds nothing to do.
  expect(erasePicturePosition(file)).toBe(false);
});

test.each(['jpeg', 'webp'] as const)('the XMP data of a %s keep no position', async (format) => {
  const xmp = `<x:xmpmeta xmlns:x="adobe:ns:meta/"><rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#">
    <rdf:Description xmlns:exif="http://ns.adobe.com/exif/1.0/" exif:GPSLatitude="35,41.4N">
    <exif:GPSLongitude>51,23.3E</exif:GPSLongitude></rdf:Description></rdf:RDF></x:xmpmeta>`;
  const file = await plain.clone().withXmp(xmp).toFormat(format).toBuffer();
  expect(erasePicturePosition(file)).toBe(true);
  const left = String((await sharp(file).metadata()).xmp);
  // Each coordinate has eight characters and becomes eight spaces, with the markup around it
  // unchanged.
  expect(left).toBe(xmp.replace(/35,41.4N|51,23.3E/g, '        '));
});

test('broken EXIF data neither fail nor take long', async () => {
  const whole = await photo();
  // The EXIF data fill bytes 12 to 111, so the cuts fall at every place within them and a little
  // behind. `Buffer.from` copies each piece; erasing in a bare `subarray` would change `whole` for
  // the later rounds.
  for (let length = 12; length < 120; length += 1)
    erasePicturePosition(Buffer.from(whole.subarray(0, length)));
  // Ten million starts of EXIF data in 40 MB. It ends soon because only 100 starts are tried, with
  // at most 100 entries read in a directory.
  expect(erasePicturePosition(Buffer.from('II*\0'.repeat(10_000_000)))).toBe(false);
});

const size = (bytes: number) => {
  const length = Buffer.alloc(4);
  length.writeUInt32BE(bytes);
  return length;
};
/**
 * Strings are taken as latin1, so that '\xa9' becomes one byte and not the two of UTF-8.
 */
const join4 = (parts: (Buffer | string)[]) =>
  Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'latin1') : part)));

/**
 * The length in front counts its own four bytes and the four of the type: 8 bytes of content give
 * 16.
 */
function box(type: string, ...content: (Buffer | string)[]): Buffer {
  const inside = join4(content);
  return join4([size(inside.length + 8), type, inside]);
}
/** With a length of 64 bits. */
function longBox(type: string, content: Buffer): Buffer {
  // A length of 1 says that the real one follows the type in 64 bits, here as a zero upper half
  // and a lower half. The head thus takes 16 bytes.
  return join4([size(1), type, size(0), size(content.length + 16), content]);
}
/** Reaches to the end of the file. */
const lastBox = (type: string, content: Buffer) => join4([size(0), type, content]);

const place = '+35.6892+051.3890/';
const none = size(0);
/**
 * The text is preceded by its length: 0x12 is 18, the number of characters in `place`. Another
 * text needs another length.
 */
const written = box('udta', box('\xa9xyz', '\0\x12\x15\xc7', place));
const numbers = box(
  'udta',
  box('loci', none, '\x15\xc7', 'home\0\0', size(degrees), size(degrees), none, '\0\0'),
);
const handler = box('hdlr', none, none, 'mdta', none, none, none, '\0');
const model = box('mdta', 'com.apple.quicktime.model');
const location = box('mdta', 'com.apple.quicktime.location.ISO6709');
/**
 * The type of each entry is the number of its key, counted from 1: the first belongs to `model`,
 * the second to `location`. Only the second may be erased, so 'phone' has to survive.
 */
const values = box(
  'ilst',
  box('\0\0\0\x01', box('data', size(1), none, 'phone')),
  box('\0\0\0\x02', box('data', size(1), none, place)),
);
const described = join4([handler, box('keys', none, size(2), model, location), values]);
const start = box('ftyp', 'isom', none);
const pictures = box('mdat', 'pictures'.repeat(50));
const header = box('mvhd', Buffer.alloc(100, 1));
const telling = (file: Buffer) => degreesIn(file) || file.includes(place);

let folder: string;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'nuvaro-position-'));
});
afterAll(() => rm(folder, { recursive: true }));

/**
 * Every call writes the same path, so the tests that use it must not run at the same time.
 */
async function erase(video: Buffer): Promise<Buffer> {
  const path = join(folder, 'video');
  await writeFile(path, video);
  await eraseVideoPosition(path);
  return readFile(path);
}

test.each<[string, Buffer[]]>([
  ['text at the end', [pictures, box('moov', header, written)]],
  ['text at the start', [box('moov', header, written), pictures]],
  ['numbers', [pictures, box('moov', header, numbers)]],
  ['text of a track', [box('moov', header, box('trak', written)), pictures]],
  ['an entry of QuickTime', [box('moov', header, box('meta', described)), pictures]],
  ['an entry of MP4', [pictures, box('moov', header, box('udta', box('meta', none, described)))]],
  ['boxes with long lengths', [longBox('mdat', pictures), longBox('moov', join4([header, written]))]],
  ['a last box without a length', [pictures, lastBox('moov', join4([header, numbers]))]],
])('a video with its position as %s keeps all but that', async (_name, boxes) => {
  const before = join4([start, ...boxes]);
  const after = await erase(before);
  expect([telling(before), telling(after)]).toEqual([true, false]);
  expect(after.length).toBe(before.length);
  // Media must also keep their offsets, since a video refers to its samples by their place in the
  // file.
  for (const part of [pictures, header]) expect(after.indexOf(part)).toBe(before.indexOf(part));
  expect(after.includes('phone')).toBe(before.includes('phone'));
});

// Lengths here lie in every direction: beyond the file, beyond the integers that a number holds
// exactly, and below the 8 bytes of a head. A length of 0 reaches to the end of the file, so the
// 10,000 repeated heads are nested in one another.
test.each<[string, Buffer]>([
  ['claims more than there is', join4([size(0x7fffffff), 'moov', size(0x7fffffff), 'udta', written])],
  ['claims more than a number can hold', join4([size(1), 'moov', Buffer.alloc(8, 0xff), written])],
  ['is shorter than its head', join4([size(4), 'moov', written])],
  ['ends in its head', join4([pictures, size(1), 'moo'])],
  ['holds itself again and again', lastBox('moov', join4(Array(10_000).fill(join4([none, 'moov']))))],
  ['has keys without an end', box('moov', box('meta', handler, box('keys', none, size(9), none), values))],
  [
    'has an empty entry',
    box('moov', box('meta', handler, box('keys', none, none, location), box('ilst', box('\0\0\0\x01')))),
  ],
])('a video with a box that %s neither fails nor grows', async (_name, video) => {
  // A write behind the end would make the file longer.
  expect((await erase(video)).length).toBe(video.length);
});

test('what players send is stored without its position', async () => {
  const server = await startTestServer();
  const sara = await signIn(server, '+989160000009');
  const video = join4([start, box('moov', header, written)]);
  const files = {
    'chat-image': await photo(),
    avatar: await photo(),
    'chat-video': video,
    'chat-voice': video,
  };
  for (const [path, file] of Object.entries(files)) {
    const form = new FormData();
    form.append('file', new Blob([new Uint8Array(file)]));
    const { body } = await sara.call<{ url: string }>('POST', `/uploads/${path}`, form);
    const stored = Buffer.from(await (await fetch(body.url)).arrayBuffer());
    // Equal lengths show that the file was stored as sent apart from overwritten bytes, not
    // encoded anew.
    expect([stored.length, telling(stored)]).toEqual([file.length, false]);
  }
  await server.close();
});
