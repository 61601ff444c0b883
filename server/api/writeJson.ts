import { showUploads } from '../files/origin.ts';

/** V8 makes texts of up to some 10,000 characters much faster than longer ones. */
const itemsInPiece = 25;

const isLongList = (value: unknown): value is unknown[] =>
  Array.isArray(value) && value.length > itemsInPiece;

const hasLongList = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && Object.values(value).some(isLongList);

function* piecesOf(value: unknown): Generator<string> {
  if (isLongList(value)) {
    for (let start = 0; start < value.length; start += itemsInPiece) {
      const items = JSON.stringify(value.slice(start, start + itemsInPiece)).slice(1, -1);
      yield `${start === 0 ? '[' : ','}${items}`;
    }
    yield ']';
  } else if (hasLongList(value) && !Array.isArray(value)) {
    let before = '{';
    for (const [name, field] of Object.entries(value)) {
      if (field === undefined) continue;
      yield `${before}${JSON.stringify(name)}:`;
      yield* piecesOf(field);
      before = ',';
    }
    yield '}';
  } else yield JSON.stringify(value);
}

/** JSON with upload URLs of the client's origin. Long lists, also in fields of an object, are written piece by piece. */
export const writeJson = (value: unknown, origin: string): Buffer =>
  Buffer.concat(Array.from(piecesOf(value), (piece) => Buffer.from(showUploads(piece, origin))));
