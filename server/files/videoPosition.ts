import { type FileHandle, open } from 'node:fs/promises';

/** A part of an MP4 or QuickTime file: its length and type, then its content from `start` to `end`. */
interface Box {
  type: string;
  typeAt: number;
  start: number;
  end: number;
}

type Range = Pick<Box, 'start' | 'end'>;

/** Boxes in which a place may be named; "meta" is another. */
const containers = ['moov', 'trak', 'udta', 'ilst'];
const places = ['\xa9xyz', 'loci'];
/** Far more than any video has around its sound and pictures. */
const mostBoxes = 2000;
/** Bytes; a longer one is no text. */
const longestText = 64 * 1024;

async function read(file: FileHandle, start: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, start);
  return buffer.subarray(0, bytesRead);
}

/** The names that stand for the numbers of the entries in "ilst". */
async function readKeys(file: FileHandle, { end, start }: Range): Promise<string[]> {
  const list = await read(file, start, Math.min(end - start, longestText));
  const names: string[] = [];
  for (let at = 8; at + 8 <= list.length; ) {
    const length = list.readUInt32BE(at);
    if (length < 8) break;
    names.push(list.toString('latin1', at + 8, at + length));
    at += length;
  }
  return names;
}

/** In MP4 files the boxes inside "meta" come after four more bytes, in QuickTime files at once. */
async function insideMeta(file: FileHandle, { end, start }: Range): Promise<Range> {
  const head = await read(file, start, 8);
  return { start: head.toString('latin1', 4) === 'hdlr' ? start : start + 4, end };
}

/**
 * Overwrites where a video was taken; everything else keeps its place. Only what describes the video is read, not the
 * whole file. A broken file is left as it is from where it breaks.
 */
export async function eraseVideoPosition(path: string) {
  const file = await open(path, 'r+');
  let boxesLeft = mostBoxes;

  /** Whatever claims to be longer than what it is in ends with that. */
  async function listBoxes({ end, start }: Range): Promise<Box[]> {
    const boxes: Box[] = [];
    for (let at = start; at + 8 <= end && boxesLeft > 0; boxesLeft -= 1) {
      const head = await read(file, at, 16);
      const claimed = head.readUInt32BE(0);
      const isLong = claimed === 1 && head.length === 16;
      const length = isLong ? Number(head.readBigUInt64BE(8)) : claimed || end - at;
      const headLength = isLong ? 16 : 8;
      if (length < headLength) break;
      const type = head.toString('latin1', 4, 8);
      boxes.push({ type, typeAt: at + 4, start: at + headLength, end: Math.min(at + length, end) });
      at += length;
    }
    return boxes;
  }

  const fill = ({ end, start }: Range, value: string) =>
    file.write(Buffer.alloc(Math.min(Math.max(0, end - start), longestText), value), 0, null, start);

  async function eraseIn(range: Range, outerKeys: string[] = []) {
    const boxes = await listBoxes(range);
    const list = boxes.find(({ type }) => type === 'keys');
    const keys = list ? await readKeys(file, list) : outerKeys;
    for (const box of boxes) {
      const key = keys[Buffer.from(box.type, 'latin1').readUInt32BE() - 1];
      if (places.includes(box.type)) {
        // All players skip this type.
        await file.write('free', box.typeAt);
        await fill(box, '\0');
      } else if (key?.includes('location')) {
        // Some players refuse a file with an entry that holds no text: its head, type and language stay.
        await fill({ start: box.start + 16, end: box.end }, ' ');
      } else if (box.type === 'meta') {
        await eraseIn(await insideMeta(file, box), keys);
      } else if (containers.includes(box.type)) {
        await eraseIn(box, keys);
      }
    }
  }

  try {
    await eraseIn({ start: 0, end: (await file.stat()).size });
  } finally {
    await file.close();
  }
}
