import { randomUUID } from 'node:crypto';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { constants, createGzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { requestOrigin, showUploads } from '../files/origin.ts';

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

const rowsInPiece = 500;

/** The list as one origin sees it. */
interface Edition {
  revision: number;
  writtenAt: number;
  rows: Buffer[];
  version: string;
  /** Null until somebody has asked for it. */
  body: Promise<Buffer> | null;
}

/** A row of the list as JSON, with upload URLs of the client's origin. */
export const writeRow = (row: object, origin: string) =>
  Buffer.from(showUploads(JSON.stringify(row), origin));

/** Writes a row only when one of the records and values that it is made from has changed. */
export function createRowWriter() {
  const written = new Map<string, WeakMap<object, { parts: readonly unknown[]; row: Buffer }>>();
  return (origin: string, parts: readonly [object, ...unknown[]], makeRow: () => object): Buffer => {
    const rows = written.get(origin) ?? new WeakMap();
    written.set(origin, rows);
    const known = rows.get(parts[0]);
    if (known && parts.every((part, index) => part === known.parts[index])) return known.row;
    const row = writeRow(makeRow(), origin);
    rows.set(parts[0], { parts, row });
    return row;
  };
}

/** The list as JSON, in pieces: one text of megabytes would hold up the running matches. */
function* piecesOf(rows: Buffer[]) {
  yield opening;
  for (let start = 0; start < rows.length; start += rowsInPiece) {
    const piece = rows.slice(start, start + rowsInPiece);
    yield Buffer.concat(piece.flatMap((row, index) => (start + index === 0 ? [row] : [comma, row])));
  }
  yield closing;
}

const compressRows = (rows: Buffer[]) =>
  buffer(Readable.from(piecesOf(rows)).pipe(createGzip({ level: constants.Z_BEST_SPEED })));

/**
 * A long list that staff poll every few seconds. It is written again only when `revision` has grown, and sent only to
 * clients that have another version. Polls within `keptMs` share an edition, because somebody always comes or goes.
 */
export function createPolledList(
  revision: () => number,
  writeRows: (origin: string) => Buffer[],
  keptMs = 0,
) {
  const editions = new Map<string, Edition>();
  /** Older editions lack a change by staff, whose own list must not fall back behind it. */
  let oldestRevision = 0;

  function editionFor(origin: string, isPoll: boolean): Edition {
    const last = editions.get(origin);
    const now = revision();
    const isKept =
      isPoll && last && last.revision >= oldestRevision && performance.now() < last.writtenAt + keptMs;
    if (last?.revision === now || isKept) return last;
    const rows = writeRows(origin);
    const isSame =
      last?.rows.length === rows.length && rows.every((row, index) => last.rows[index]?.equals(row));
    const edition: Edition = {
      ...(isSame ? last : { rows, version: randomUUID(), body: null }),
      revision: now,
      writtenAt: performance.now(),
    };
    editions.set(origin, edition);
    return edition;
  }

  return {
    /** Call it after a change by staff. */
    renew() {
      oldestRevision = revision();
    },
    /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
    async answer(request: FastifyRequest, reply: FastifyReply, known?: string) {
      const edition = editionFor(requestOrigin(request), known !== undefined);
      const { rows, version } = edition;
      reply.header('ETag', `"${version}"`).header('Cache-Control', 'no-store');
      if (known === version) return reply.code(304).send();
      edition.body ??= compressRows(rows);
      reply.type('application/json; charset=utf-8').header('Content-Encoding', 'gzip');
      return reply.send(await edition.body);
    },
  };
}
