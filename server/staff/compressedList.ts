import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { createGzip } from 'node:zlib';
import { showUploadsInBytes } from '../files/origin.ts';

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

const rowsInPiece = 500;

/** The list as JSON, in pieces: one text of megabytes would hold up the running matches. */
function* piecesOf(rows: Buffer[], origin: string) {
  yield opening;
  for (let start = 0; start < rows.length; start += rowsInPiece) {
    const piece = rows.slice(start, start + rowsInPiece);
    const json = Buffer.concat(piece.flatMap((row, index) => (start + index === 0 ? [row] : [comma, row])));
    yield showUploadsInBytes(json, origin);
  }
  yield closing;
}

/** Rows of JSON become one list, with upload URLs for clients that use this origin. */
export const compressList = (rows: Buffer[], origin: string) =>
  buffer(Readable.from(piecesOf(rows, origin)).pipe(createGzip()));
