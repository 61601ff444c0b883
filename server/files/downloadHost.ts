import type { FastifyRequest } from 'fastify';
import type { ConnectivityProbeResult } from '#rules/records/staffServer.ts';
import type { ServerOptions } from '../options.ts';
import { requestOrigin } from './origin.ts';

/** Small file with which staff measure how fast the download host answers. */
export const probeFile = 'robots.txt';
/** Below the client's limit of 55 seconds for the whole call. */
const patienceMs = 45_000;

/** Base address of another host of the media, when the client was built for one. */
export function otherMediaBase(): string | null {
  const setting = process.env.VITE_MEDIA_BASE?.trim().replace(/\/+$/, '') ?? '';
  return URL.canParse(setting) ? setting : null;
}

/** Public base address of the media. */
export const downloadBase = (request: FastifyRequest): string =>
  otherMediaBase() ?? `${requestOrigin(request)}/media`;

/** The same files as this machine reaches them: its own public address may not lead back to it. */
function baseFromHere(options: ServerOptions, request: FastifyRequest): string {
  const base = downloadBase(request);
  if (base !== `${requestOrigin(request)}/media`) return base;
  const host = options.host === '0.0.0.0' ? '127.0.0.1' : options.host;
  return `http://${host.includes(':') ? `[${host}]` : host}:${request.socket.localPort}/media`;
}

/** Measures a small download from this machine. */
export async function probeDownloadHost(
  options: ServerOptions,
  request: FastifyRequest,
): Promise<ConnectivityProbeResult> {
  const clientDownloadHostUrl = `${downloadBase(request)}/${probeFile}`;
  const start = performance.now();
  const result = (ok: boolean, error: string | null, statusCode: number | null) => ({
    downloadHost: { ok, durationMs: performance.now() - start, error, statusCode },
    clientDownloadHostUrl,
  });
  try {
    const response = await fetch(`${baseFromHere(options, request)}/${probeFile}?cb=${Date.now()}`, {
      cache: 'no-store',
      signal: AbortSignal.timeout(patienceMs),
    });
    await response.arrayBuffer();
    return result(response.ok, response.ok ? null : `HTTP ${response.status}`, response.status);
  } catch (error) {
    return result(
      false,
      error instanceof Error && error.name === 'TimeoutError' ? 'timeout' : 'network',
      null,
    );
  }
}
