import { showUploads } from '../files/origin.ts';

/** V8 makes texts of up to some 10,000 characters much faster than longer ones. */
const itemsInPiece = 25;

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

/** JSON with upload URLs of the client's origin. Long lists are written piece by piece. */
export function writeJson(value: unknown, origin: string): Buffer {
  const write = (part: unknown) => Buffer.from(showUploads(JSON.stringify(part), origin));
  if (!Array.isArray(value) || value.length <= itemsInPiece) return write(value);
  const pieces: Buffer[] = [];
  for (let start = 0; start < value.length; start += itemsInPiece) {
    const items = write(value.slice(start, start + itemsInPiece)).subarray(1, -1);
    pieces.push(start === 0 ? opening : comma, items);
  }
  return Buffer.concat([...pieces, closing]);
}
