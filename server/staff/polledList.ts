import { createHash } from 'node:crypto';
import { promisify } from 'node:util';
import { constants, gzip } from 'node:zlib';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { requestOrigin, showUploads } from '../files/origin.ts';

const compress = promisify(gzip);

interface Snapshot {
  revision: number;
  version: string;
  json: string;
  /** Compressed bodies, by the origin that their upload URLs have. */
  bodies: Map<string, Promise<Buffer>>;
}

/**
 * A long list that staff poll every few seconds. It is written again only when `revision` has grown, and sent only to
 * clients that have another version. `write` returns JSON.
 */
export function createPolledList(revision: () => number, write: () => string) {
  let snapshot: Snapshot | null = null;

  function renew(): Snapshot {
    const now = revision();
    if (snapshot?.revision === now) return snapshot;
    const json = write();
    const version = createHash('sha1').update(json).digest('base64url');
    const bodies: Snapshot['bodies'] = snapshot?.version === version ? snapshot.bodies : new Map();
    snapshot = { revision: now, version, json, bodies };
    return snapshot;
  }

  /** `known` is the version that the client has. The If-None-Match header cannot be used: browsers disable it. */
  return async function answer(request: FastifyRequest, reply: FastifyReply, known: string | undefined) {
    const { bodies, json, version } = renew();
    reply.header('ETag', `"${version}"`).header('Cache-Control', 'no-store');
    if (known === version) return reply.code(304).send();
    reply.type('application/json; charset=utf-8');
    const origin = requestOrigin(request);
    if (!request.headers['accept-encoding']?.includes('gzip')) return reply.send(showUploads(json, origin));
    const body = bodies.get(origin) ?? compress(showUploads(json, origin), { level: constants.Z_BEST_SPEED });
    bodies.set(origin, body);
    return reply.header('Content-Encoding', 'gzip').send(await body);
  };
}
