import { randomUUID } from 'node:crypto';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { compress } from '../api/compress.ts';
import { requestOrigin, showUploads } from '../files/origin.ts';

const [opening, comma, closing] = [Buffer.from('['), Buffer.from(','), Buffer.from(']')];

/** The list as one origin sees it. */
interface Edition {
  revision: number;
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

function compressRows(rows: Buffer[]): Promise<Buffer> {
  const parts = rows.flatMap((row, index) => (index === 0 ? [row] : [comma, row]));
  return compress(Buffer.concat([opening, ...parts, closing]));
}

/**
 * A long list that staff poll every few seconds. It is written again only when `revision` has grown, and sent only to
 * clients that have another version.
 */
export function createPolledList(revision: () => number, writeRows: (origin: string) => Buffer[]) {
  const editions = new Map<string, Edition>();

  function editionFor(origin: string): Edition {
    const last = editions.get(origin);
    const now = revision();
    if (last?.revision === now) return last;
    const rows = writeRows(origin);
    const isSame =
      last?.rows.length === rows.length && rows.every((row, index) => last.rows[index]?.equals(row));
    const edition = isSame
      ? { ...last, revision: now }
      : { revision: now, rows, version: randomUUID(), body: null };
    editions.set(origin, edition);
    return edition;
  }

  /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
  return async function answer(request: FastifyRequest, reply: FastifyReply, known?: string) {
    const edition = editionFor(requestOrigin(request));
    const { rows, version } = edition;
    reply.header('ETag', `"${version}"`).header('Cache-Control', 'no-store');
    if (known === version) return reply.code(304).send();
    edition.body ??= compressRows(rows);
    reply.type('application/json; charset=utf-8').header('Content-Encoding', 'gzip');
    return reply.send(await edition.body);
  };
}
