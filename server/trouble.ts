/*
 * Reads the faults from a text and builds them into the server as a request hook. A number slows
 * down every path of its area, while "fail" cuts off only the area's probe and leaves its other
 * paths working.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import { probeFile } from './files/downloadHost.ts';

/** Each answer comes so many milliseconds later, or the probe of this path gets no answer at all. */
type Fault = number | 'fail';

/** Faults made on purpose, to try how staff find them. */
export type Trouble = Partial<Record<'api' | 'downloads', Fault>>;

const areas = { api: /^\/api\//, downloads: /^\/(?:media|uploads)\// };
const probes = { api: '/api/health', downloads: `/media/${probeFile}` };
const longestDelayMs = 60_000;

/** Reads "api=3000,downloads=fail". */
export function readTrouble(text: string): Trouble {
  const trouble: Trouble = {};
  for (const part of text.split(',')) {
    // Without a match `area` is undefined, so an empty part is refused as well. For "fail"
    // `Number` gives NaN, which is never greater than the limit; 60000 passes and 60001 does not.
    const [, area, fault] = /^(api|downloads)=(\d+|fail)$/.exec(part.trim()) ?? [];
    if ((area !== 'api' && area !== 'downloads') || Number(fault) > longestDelayMs) {
      throw new Error(`--trouble needs something like api=3000 or downloads=fail, not "${part}".`);
    }
    trouble[area] = fault === 'fail' ? 'fail' : Number(fault);
  }
  return trouble;
}

export const describeTrouble = (trouble: Trouble = {}): string =>
  Object.entries(trouble)
    .map(([area, fault]) => `${area}=${fault}`)
    .join(',');

export function makeTrouble(app: FastifyInstance, trouble: Trouble) {
  app.addHook('onRequest', async (request, reply) => {
    const path = request.url.split('?', 1)[0] ?? '';
    for (const area of ['api', 'downloads'] as const) {
      const fault = trouble[area];
      if (fault === 'fail' && path === probes[area]) {
        // Fastify must give up the reply first, as the connection is then closed without one.
        reply.hijack();
        request.raw.destroy();
      }
      if (typeof fault === 'number' && areas[area].test(path)) await wait(fault);
    }
  });
}
