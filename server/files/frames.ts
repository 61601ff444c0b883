const gifHeader = 13;
const gifColors = 0x80;
const gifFrame = 0x2c;
const gifExtension = 0x21;

/** Length of a table of colours, as the flags before it say. */
const colorBytes = (flags = 0) => (flags & gifColors ? 3 << ((flags & 7) + 1) : 0);

function countGifFrames(file: Buffer): number {
  let frames = 0;
  let at = gifHeader + colorBytes(file[10]);
  for (;;) {
    if (file[at] === gifFrame) {
      frames += 1;
      at += 11 + colorBytes(file[at + 9]);
    } else if (file[at] === gifExtension) at += 2;
    else return frames;
    // Parts of up to 255 bytes, each after its length; the last one is empty.
    for (let length = file[at]; length; length = file[at]) at += 1 + length;
    at += 1;
  }
}

function countWebpFrames(file: Buffer): number {
  let frames = 0;
  for (let at = 12; at + 8 <= file.length; ) {
    if (file.toString('latin1', at, at + 4) === 'ANMF') frames += 1;
    const length = file.readUInt32LE(at + 4);
    at += 8 + length + (length % 2);
  }
  return frames;
}

/** Frames of an animation, found by its blocks alone: image libraries take seconds or minutes for a great many. */
export function countFrames(file: Buffer): number {
  const start = file.toString('latin1', 0, 12);
  if (start.startsWith('GIF8')) return countGifFrames(file);
  return /^RIFF[\s\S]{4}WEBP/.test(start) ? countWebpFrames(file) : 1;
}
