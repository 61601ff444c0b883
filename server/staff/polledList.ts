import { randomUUID } from 'node:crypto';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { createGzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { requestOrigin, showUploads } from '../files/origin.ts';

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

const rowsInPiece = 500;

/** Rows are written for so long before the server turns to other work. */
const sliceMs = 10;

interface Content {
  rows: Buffer[];
  version: string;
  /** Null until somebody has asked for it. */
  body: Promise<Buffer> | null;
}

/** The list as one origin sees it. */
interface Edition {
  /** That of the records when writing began. */
  revision: number;
  majorRevision: number;
  begunAt: number;
  content: Promise<Content>;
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

const compressRows = (rows: Buffer[]) => buffer(Readable.from(piecesOf(rows)).pipe(createGzip()));

async function collectRows(rows: Iterable<Buffer>): Promise<Buffer[]> {
  const written: Buffer[] = [];
  let pauseAt = performance.now() + sliceMs;
  for (const row of rows) {
    written.push(row);
    if (performance.now() < pauseAt) continue;
    await nextTurn();
    pauseAt = performance.now() + sliceMs;
  }
  return written;
}

interface Renewal {
  /** Polls within this time share an edition. */
  keptMs: number;
  /** The same as long as only minor things have changed. */
  majorRevision: () => number;
  minorKeptMs: number;
}

/**
 * A long list that staff poll every few seconds. It is written again only when `revision` has grown, and sent only to
 * clients that have another version.
 */
export function createPolledList(
  revision: () => number,
  writeRows: (origin: string) => Iterable<Buffer>,
  { keptMs, majorRevision, minorKeptMs }: Renewal = { keptMs: 0, majorRevision: revision, minorKeptMs: 0 },
) {
  const editions = new Map<string, Edition>();
  /** Older editions lack a change by staff, whose own list must not fall back behind it. */
  let oldestRevision = 0;

  /** Keeps the version, and with it the clients' copies, when no row has changed. */
  async function write(origin: string, last: Promise<Content> | undefined): Promise<Content> {
    const rows = await collectRows(writeRows(origin));
    const before = await last?.catch(() => undefined);
    const isSame =
      before?.rows.length === rows.length && rows.every((row, index) => before.rows[index]?.equals(row));
    return isSame ? before : { rows, version: randomUUID(), body: null };
  }

  function editionFor(origin: string, isPoll: boolean): Edition {
    const last = editions.get(origin);
    const now = revision();
    if (last?.revision === now) return last;
    const major = majorRevision();
    if (isPoll && last && last.revision >= oldestRevision) {
      const kept = last.majorRevision === major ? minorKeptMs : keptMs;
      if (performance.now() < last.begunAt + kept) return last;
    }
    const edition = {
      revision: now,
      majorRevision: major,
      begunAt: performance.now(),
      content: write(origin, last?.content),
    };
    editions.set(origin, edition);
    edition.content.catch(() => editions.delete(origin));
    return edition;
  }

  return {
    /** Call it after a change by staff. */
    renew() {
      oldestRevision = revision();
    },
    /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
    async answer(request: FastifyRequest, reply: FastifyReply, known?: string) {
      const content = await editionFor(requestOrigin(request), known !== undefined).content;
      const { rows, version } = content;
      reply.header('ETag', `"${version}"`).header('Cache-Control', 'no-store');
      if (known === version) return reply.code(304).send();
      content.body ??= compressRows(rows);
      reply.type('application/json; charset=utf-8').header('Content-Encoding', 'gzip');
      return reply.send(await content.body);
    },
  };
}
