import { once } from 'node:events';
import type { Server as HttpServer } from 'node:http';
import { createServer, type Socket } from 'node:net';
import { networkInterfaces } from 'node:os';
import { createServer as createTlsServer } from 'node:tls';
import { generate } from 'selfsigned';
import type { ServerOptions } from './options.ts';
import type { Certificate } from './store/accounts.ts';
import type { Store } from './store.ts';

/** The first byte of every TLS connection; no HTTP request begins with it. */
const tlsHandshake = 0x16;
const yearMs = 365 * 86_400_000;
/** Connections without any traffic for this long are closed; socket.io has its own heartbeat. */
export const silenceMs = 120_000;

/** IP address of this machine in the local network; null without one. */
export function findNetworkAddress(): string | null {
  const addresses = Object.values(networkInterfaces()).flatMap((found) => found ?? []);
  return addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? null;
}

/**
 * Phones allow device keys and the microphone over HTTPS only. This self-signed certificate works after one warning,
 * and is stored because the phone remembers it.
 */
export async function certificateFor(
  store: Store,
  address: string,
  now: number,
): Promise<Readonly<Certificate>> {
  const known = store.certificates.get(address);
  if (known && Date.parse(known.expiresAt) > now) return known;
  const expires = new Date(now + yearMs);
  const made = await generate([{ name: 'commonName', value: 'Nuvaro' }], {
    keyType: 'ec',
    algorithm: 'sha256',
    notAfterDate: expires,
    extensions: [
      { name: 'basicConstraints', cA: false },
      { name: 'extKeyUsage', serverAuth: true },
      { name: 'subjectAltName', altNames: [{ type: 7, ip: address }] },
    ],
  });
  return store.certificates.put({
    id: address,
    key: made.private,
    cert: made.cert,
    expiresAt: expires.toISOString(),
  });
}

export interface Listener {
  port: number;
  /** Accepts no more connections and closes all open ones. */
  close(): void;
}

/**
 * Listens on one port for HTTP, as this machine's browser uses it, and for HTTPS, as phones need it. Both reach the
 * same HTTP server.
 */
export async function listen(
  server: HttpServer,
  { host, port }: Pick<ServerOptions, 'host' | 'port'>,
  certificate: Readonly<Certificate> | null,
): Promise<Listener> {
  const accept = (socket: Socket) => void server.emit('connection', socket);
  const secure = createTlsServer({ ...certificate, ALPNProtocols: ['http/1.1'] }, accept);
  // A phone that does not trust the certificate yet aborts the handshake.
  secure.on('tlsClientError', (_error, socket) => socket.destroy());

  const open = new Set<Socket>();
  const listener = createServer({ noDelay: true }, (socket) => {
    open.add(socket);
    socket.once('close', () => open.delete(socket));
    const giveUp = () => socket.destroy();
    socket.once('error', giveUp);
    socket.once('timeout', giveUp);
    socket.setTimeout(silenceMs);
    socket.once('readable', () => {
      const start: Buffer | null = socket.read();
      if (!start) return giveUp();
      socket.unshift(start);
      socket.off('error', giveUp);
      socket.off('timeout', giveUp);
      socket.setTimeout(0);
      if (certificate && start[0] === tlsHandshake) secure.emit('connection', socket);
      else accept(socket);
    });
  });
  listener.listen(port, host);
  await once(listener, 'listening');
  // Only from this event on does it close connections whose request header stays incomplete.
  server.emit('listening');
  const address = listener.address();
  return {
    port: typeof address === 'object' && address ? address.port : port,
    close() {
      listener.close();
      for (const socket of open) socket.destroy();
    },
  };
}
