/** Covers that lie further back in the file are not found. */
const searchedBytes = 8 * 1024 * 1024;

/**
 * One character per byte. Past the end the string is just shorter, so a tiny file matches no
 * signature.
 */
const textAt = (bytes: Uint8Array, start: number, length: number) =>
  String.fromCharCode(...bytes.subarray(start, start + length));

/**
 * The offset matters because callers pass views into the file; without it the number would be read
 * from the start of the whole buffer.
 */
const readUint32BE = (bytes: Uint8Array, at: number) =>
  new DataView(bytes.buffer, bytes.byteOffset).getUint32(at);

/** Four bytes of seven bits each. */
const readSyncsafeInt = (bytes: Uint8Array, at: number) =>
  bytes.subarray(at, at + 4).reduce((sum, byte) => sum * 128 + (byte & 127), 0);

/**
 * Past the end a byte is undefined and equals nothing, so callers need no length check.
 */
const startsWith = (bytes: Uint8Array, signature: readonly number[], at = 0) =>
  signature.every((byte, index) => bytes[at + index] === byte);

const jpegSignature = [0xff, 0xd8, 0xff];
const pngSignature = [0x89, 0x50, 0x4e, 0x47];

const pictureOf = (bytes: Uint8Array, type: string) => new Blob([new Uint8Array(bytes)], { type });

/**
 * Looks for the picture's signature instead of parsing the text fields in front of it. Everything
 * from there to the end of the frame is taken as the picture.
 */
function findEmbeddedImage(frame: Uint8Array): Blob | null {
  for (let at = 0; at + 4 <= frame.length; at += 1) {
    if (startsWith(frame, jpegSignature, at)) return pictureOf(frame.subarray(at), 'image/jpeg');
    if (startsWith(frame, pngSignature, at)) return pictureOf(frame.subarray(at), 'image/png');
  }
  return null;
}

const frameHeaderLength = 10;

function readId3CoverArt(bytes: Uint8Array): Blob | null {
  if (bytes.length < frameHeaderLength) return null;
  const [version = 0, flags = 0] = [bytes[3], bytes[5]];
  // The tag's size leaves out its own header: size bytes 0, 0, 1, 72 give 1 * 128 + 72 = 200, so
  // the tag ends at 210, or earlier if fewer bytes were read.
  const end = Math.min(bytes.length, frameHeaderLength + readSyncsafeInt(bytes, 6));
  let at = frameHeaderLength;
  if (flags & 0x40) {
    // Version 4 counts the extended header's own size field, version 3 does not.
    at += version === 4 ? readSyncsafeInt(bytes, at) : readUint32BE(bytes, at) + 4;
  }
  while (at + frameHeaderLength <= end) {
    const id = textAt(bytes, at, 4);
    // Version 4 stores frame sizes with seven bits per byte, version 3 with eight. A size of 200
    // is 0, 0, 1, 72 in the one and 0, 0, 0, 200 in the other.
    const size = version === 4 ? readSyncsafeInt(bytes, at + 4) : readUint32BE(bytes, at + 4);
    at += frameHeaderLength;
    // An id of zeros is the padding after the last frame. A frame that runs past the end is given
    // up, so a cut-off picture is not returned.
    if (id === '\0\0\0\0' || size <= 0 || at + size > end) return null;
    const cover = id === 'APIC' || id === 'PIC ' ? findEmbeddedImage(bytes.subarray(at, at + size)) : null;
    if (cover) return cover;
    at += size;
  }
  return null;
}

interface Mp4Box {
  type: string;
  body: Uint8Array;
}

const boxHeaderLength = 8;

/**
 * A box's size includes its header, so anything under 8 cannot be stepped over and ends the walk;
 * a size of 0 would otherwise loop forever. A body that runs past the end is cut short.
 */
function* boxesOf(bytes: Uint8Array): Generator<Mp4Box> {
  for (let at = 0; at + boxHeaderLength <= bytes.length; ) {
    const size = readUint32BE(bytes, at);
    if (size < boxHeaderLength) return;
    yield { type: textAt(bytes, at + 4, 4), body: bytes.subarray(at + boxHeaderLength, at + size) };
    at += size;
  }
}

/** Header of the "data" box that holds a cover: size, type, kind of data, locale. */
const coverHeaderLength = 16;

/**
 * Skips the header of the "data" box inside `covr`. An empty cover is passed over, and a picture
 * without the PNG signature is labelled JPEG.
 */
function findMp4CoverArt(list: Uint8Array): Blob | null {
  for (const { body, type } of boxesOf(list)) {
    const cover = body.subarray(coverHeaderLength);
    if (type !== 'covr' || cover.length === 0) continue;
    return pictureOf(cover, startsWith(cover, pngSignature) ? 'image/png' : 'image/jpeg');
  }
  return null;
}

/**
 * Goes down only into boxes that can lead to `ilst` and returns the first cover found, depth
 * first.
 */
function walkMp4ForCoverArt(bytes: Uint8Array): Blob | null {
  for (const { body, type } of boxesOf(bytes)) {
    let cover: Blob | null = null;
    if (type === 'ilst') cover = findMp4CoverArt(body);
    // Begins with its version and flags.
    else if (type === 'meta') cover = walkMp4ForCoverArt(body.subarray(4));
    else if (['moov', 'udta', 'trak'].includes(type)) cover = walkMp4ForCoverArt(body);
    if (cover) return cover;
  }
  return null;
}

/** The cover picture inside an MP3 or M4A file. */
export async function readAudioCoverArt(file: Blob): Promise<Blob | null> {
  // Only the searched part is read into memory, however large the file is.
  const bytes = new Uint8Array(await file.slice(0, searchedBytes).arrayBuffer());
  if (textAt(bytes, 0, 3) === 'ID3') return readId3CoverArt(bytes);
  // An M4A file names its first box `ftyp`, after four bytes of size.
  return textAt(bytes, 4, 4) === 'ftyp' ? walkMp4ForCoverArt(bytes) : null;
}
