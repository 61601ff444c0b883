import { randomUUID } from 'node:crypto';
import type { FastifyReply, FastifyRequest } from 'fastify';
import type { UserId } from '#rules/records/ids.ts';
import { requestOrigin } from '../files/origin.ts';
import { forEachInSteps } from '../inSteps.ts';
import { createJobQueue } from '../jobQueue.ts';
import { createLatest } from '../latest.ts';
import { compressList } from './compressedList.ts';

/** Staff use few addresses of the server, but a client can name any number of them. */
const keptBodies = 4;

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

async function collectRows(rows: Rows): Promise<Buffer[]> {
  const written: Buffer[] = [];
  await forEachInSteps(rows, (row) => {
    if (row) written.push(row);
  });
  return written;
}

/** `rows` have upload URLs as they are stored, `bodies` the compressed list by the origin that the client uses. */
const createEdition = (rows: Buffer[]) => ({
  rows,
  version: randomUUID(),
  bodies: createLatest<Promise<Buffer>>(keptBodies),
});

interface Writing {
  /** Those of the records when it began. */
  revision: number;
  majorRevision: number;
  begunAt: number;
  done: Promise<void>;
}

interface ListCall {
  request: FastifyRequest;
  reply: FastifyReply;
  user: { id: UserId };
}

const sendList = (reply: FastifyReply, body: Buffer) =>
  reply
    .type('application/json; charset=utf-8')
    .header('Cache-Control', 'no-store')
    .header('Content-Encoding', 'gzip')
    .send(body);

/** Answers each call with a list of its own, such as the results of a search. One at a time is written. */
export function createListAnswer() {
  const runInTurn = createJobQueue();
  return async ({ reply, request, user }: ListCall, rows: Rows) =>
    sendList(
      reply,
      await runInTurn(user.id, async () => compressList(await collectRows(rows), requestOrigin(request))),
    );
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
  let edition = createEdition([]);
  let latest: Writing | null = null;
  let next: Promise<void> | null = null;
  /** That of the last change by staff, whose own list must not fall back behind it. */
  let staffRevision = 0;

  /** Keeps the edition, and with it the clients' copies, when no row has changed. */
  async function write() {
    const rows = await collectRows(writeRows());
    const known = edition.rows;
    const isSame = rows.length === known.length && rows.every((row, index) => known[index]?.equals(row));
    if (!isSame) edition = createEdition(rows);
  }

  /** Waits for the one being written, so all who ask meanwhile share the one after it. */
  async function writeNext() {
    await latest?.done.catch(() => {});
    next = null;
    latest = {
      revision: revision(),
      majorRevision: renewal?.majorRevision() ?? 0,
      begunAt: performance.now(),
      done: write().catch((error: unknown) => {
        latest = null;
        throw error;
      }),
    };
    return latest.done;
  }

  function isRecent(writing: Writing): boolean {
    if (!renewal || edition.rows.length <= renewal.mostFreshRows) return false;
    if (writing.revision < staffRevision) return false;
    const isMinor = writing.majorRevision === renewal.majorRevision();
    return performance.now() - writing.begunAt < (isMinor ? renewal.minorKeptMs : renewal.keptMs);
  }

  function bringUpToDate(isPoll: boolean): Promise<void> {
    if (latest && (latest.revision === revision() || (isPoll && isRecent(latest)))) return latest.done;
    next ??= writeNext();
    return next;
  }

  return {
    /** Call it after a change by staff. */
    renew() {
      staffRevision = revision();
    },
    /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
    async answer({ reply, request, user }: ListCall, known?: string) {
      await bringUpToDate(known !== undefined);
      const { bodies, rows, version } = edition;
      reply.header('ETag', `"${version}"`);
      if (known === version) return reply.header('Cache-Control', 'no-store').code(304).send();
      const origin = requestOrigin(request);
      const body = bodies.read(origin, () => runInTurn(user.id, () => compressList(rows, origin)));
      return sendList(reply, await body);
    },
  };
}
