import { crc32 } from 'node:zlib';

/** A block of EXIF data begins with its byte order, in every kind of picture. */
const exifStarts = ['II*\0', 'MM\0*'];
const gpsTag = 0x8825;
/** Length of one value by the number of its type. */
const valueBytes = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];
/** More than any camera writes: a file made for it would take minutes otherwise. */
const mostEntries = 100;
const mostBlocks = 100;
const longestValue = 64 * 1024;

/** Empties the directory that holds the position. True when there was one. */
function eraseGps(exif: Buffer): boolean {
  const isBigEndian = exif[0] === 0x4d;
  const number = (at: number, bytes: 2 | 4) => {
    if (at + bytes > exif.length) return 0;
    return isBigEndian ? exif.readUIntBE(at, bytes) : exif.readUIntLE(at, bytes);
  };
  const entriesOf = (directory: number) =>
    Array.from(
      { length: Math.min(number(directory, 2), mostEntries) },
      (_, index) => directory + 2 + index * 12,
    );
  const erase = (start: number, length: number) =>
    exif.fill(0, Math.min(start, exif.length), Math.min(start + length, exif.length));

  const pointer = entriesOf(number(4, 4)).find(
    (entry) => number(entry, 2) === gpsTag && number(entry + 4, 4) === 1,
  );
  const directory = pointer === undefined ? 0 : number(pointer + 8, 4);
  const entries = directory ? entriesOf(directory) : [];
  for (const entry of entries) {
    const length = (valueBytes[number(entry + 2, 2)] ?? 0) * number(entry + 4, 4);
    // Shorter values stand in the entry itself.
    if (length > 4) erase(number(entry + 8, 4), Math.min(length, longestValue));
  }
  if (entries.length > 0) erase(directory, 2 + entries.length * 12);
  return entries.length > 0;
}

/** Attributes and elements of XMP, such as exif:GPSLatitude="35,41.4N". */
const xmpStart = 'exif:GPS';
const xmpValue = /^exif:GPS\w+(?:\s*=\s*["']|>)([^"'<]+)/d;

function eraseXmpValue(xmp: Buffer): boolean {
  const [start, end] = xmpValue.exec(xmp.toString('latin1', 0, 300))?.indices?.[1] ?? [0, 0];
  xmp.fill(' ', start, end);
  return end > start;
}

/** Calls `erase` with the rest of the file from each place where `start` stands. */
function eraseEach(file: Buffer, start: string, erase: (rest: Buffer) => boolean): boolean {
  let isChanged = false;
  let at = file.indexOf(start, 0, 'latin1');
  for (let block = 0; at >= 0 && block < mostBlocks; block += 1) {
    if (erase(file.subarray(at))) isChanged = true;
    at = file.indexOf(start, at + 1, 'latin1');
  }
  return isChanged;
}

/** Writes the checksums of a PNG's parts anew. */
function sealPng(file: Buffer) {
  for (let at = 8; at + 12 <= file.length; ) {
    const end = at + 8 + file.readUInt32BE(at);
    if (end + 4 > file.length) return;
    file.writeUInt32BE(crc32(file.subarray(at + 4, end)), end);
    at = end + 4;
  }
}

/**
 * Overwrites where a photo was taken, in EXIF and XMP data. Everything else keeps its place, as does the orientation.
 * True when there was something to overwrite.
 */
export function erasePicturePosition(file: Buffer): boolean {
  const isChanged = [
    ...exifStarts.map((start) => eraseEach(file, start, eraseGps)),
    eraseEach(file, xmpStart, eraseXmpValue),
  ].includes(true);
  if (isChanged && file.toString('latin1', 0, 4) === '\x89PNG') sealPng(file);
  return isChanged;
}
