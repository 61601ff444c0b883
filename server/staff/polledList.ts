import { randomUUID } from 'node:crypto';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { setTimeout as wait } from 'node:timers/promises';
import { createGzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import type { UserId } from '#rules/records/ids.ts';
import { requestOrigin, showUploadsInBytes } from '../files/origin.ts';
import { createJobQueue } from '../jobQueue.ts';
import { createLatest, type Latest } from '../latest.ts';

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

const rowsInPiece = 500;

/** Rows are written for so long before the server turns to other work, for as long again. */
const sliceMs = 4;

/** Staff use few addresses of the server, but a client can name any number of them. */
const keptBodies = 4;

interface Content {
  /** With upload URLs as they are stored. */
  rows: Buffer[];
  version: string;
  /** The compressed list, by the origin that the client uses. */
  bodies: Latest<Promise<Buffer>>;
}

interface Edition {
  /** That of the records when writing began. */
  revision: number;
  majorRevision: number;
  begunAt: number;
  content: Promise<Content>;
}

/** The rows of a list as JSON; null for a record without one, after which the server may turn to other work, too. */
export type Rows = Iterable<Buffer | null>;

export const writeRow = (row: object) => Buffer.from(JSON.stringify(row));

/** Writes a row only when one of the records and values that it is made from has changed. */
export function createRowWriter() {
  const written = new WeakMap<object, { parts: readonly unknown[]; row: Buffer }>();
  return (parts: readonly [object, ...unknown[]], makeRow: () => object): Buffer => {
    const known = written.get(parts[0]);
    if (known && parts.every((part, index) => part === known.parts[index])) return known.row;
    const row = writeRow(makeRow());
    written.set(parts[0], { parts, row });
    return row;
  };
}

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

const compressRows = (rows: Buffer[], origin: string) =>
  buffer(Readable.from(piecesOf(rows, origin)).pipe(createGzip()));

async function collectRows(rows: Rows): Promise<Buffer[]> {
  const written: Buffer[] = [];
  let pauseAt = performance.now() + sliceMs;
  for (const row of rows) {
    if (row) written.push(row);
    if (performance.now() < pauseAt) continue;
    await wait(sliceMs);
    pauseAt = performance.now() + sliceMs;
  }
  return written;
}

interface ListCall {
  request: FastifyRequest;
  reply: FastifyReply;
  user: { id: UserId };
}

/** How a list that is too long to be written for every poll is renewed. */
interface LongListRenewal {
  /** Lists of at most so many rows are up to date at every poll. */
  mostFreshRows: number;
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
export function createPolledList(revision: () => number, writeRows: () => Rows, renewal?: LongListRenewal) {
  const runInTurn = createJobQueue();
  let latest: Edition | null = null;
  let next: Promise<Content> | null = null;
  let rowCount = 0;
  /** Older editions lack a change by staff, whose own list must not fall back behind it. */
  let oldestRevision = 0;

  /** Keeps the version, and with it the clients' copies, when no row has changed. */
  async function write(before: Content | undefined): Promise<Content> {
    const rows = await collectRows(writeRows());
    rowCount = rows.length;
    const isSame =
      before?.rows.length === rows.length && rows.every((row, index) => before.rows[index]?.equals(row));
    return isSame ? before : { rows, version: randomUUID(), bodies: createLatest(keptBodies) };
  }

  /** One edition is written at a time; all who ask meanwhile share the one after it. */
  async function writeNext(): Promise<Content> {
    const before = await latest?.content.catch(() => undefined);
    next = null;
    latest = {
      revision: revision(),
      majorRevision: renewal?.majorRevision() ?? 0,
      begunAt: performance.now(),
      content: write(before).catch((error: unknown) => {
        latest = null;
        throw error;
      }),
    };
    return latest.content;
  }

  function isRecent(edition: Edition): boolean {
    if (!renewal || rowCount <= renewal.mostFreshRows || edition.revision < oldestRevision) return false;
    const ageMs = performance.now() - edition.begunAt;
    return (
      ageMs < renewal.keptMs ||
      (ageMs < renewal.minorKeptMs && edition.majorRevision === renewal.majorRevision())
    );
  }

  function read(isPoll: boolean): Promise<Content> {
    if (latest && (latest.revision === revision() || (isPoll && isRecent(latest)))) return latest.content;
    next ??= writeNext();
    return next;
  }

  return {
    /** Call it after a change by staff. */
    renew() {
      oldestRevision = revision();
    },
    /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
    async answer({ reply, request, user }: ListCall, known?: string) {
      const { bodies, rows, version } = await read(known !== undefined);
      reply.header('ETag', `"${version}"`).header('Cache-Control', 'no-store');
      if (known === version) return reply.code(304).send();
      const origin = requestOrigin(request);
      const body = bodies.read(origin, () => runInTurn(user.id, () => compressRows(rows, origin)));
      reply.type('application/json; charset=utf-8').header('Content-Encoding', 'gzip');
      return reply.send(await body);
    },
  };
}
