/*
 * Tests the app's socket against a real Socket.IO server on a local port; only the addresses and
 * the signing of proofs are mocked. The server records the `auth` data of each accepted
 * connection, so the tests count handshakes and compare their contents. The module under test
 * holds one socket for the whole app, which is why it is closed and the records are emptied after
 * each test.
 */
import { createServer } from 'node:http';
import { type AddressInfo, createServer as createTcpServer } from 'node:net';
import { Server, type Socket as ServerSocket } from 'socket.io';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { canConnect, closeSocket, getSocket, pauseSocket, resumeSocket } from './channel.ts';
import { createProofToken } from './credentials/deviceKey.ts';
import { getServerClockOffset, recordServerTime } from './match/clock.ts';
import { dailyLimitDialogStore } from './rest/dailyLimit.ts';

/**
 * Hoisted because `vi.mock` runs before the imports. The object is filled in later, once the port
 * is known, and `channel.ts` reads the address when it creates a socket.
 */
const address = vi.hoisted(() => ({ SOCKET_URL: '', API_BASE_URL: '', apiHostName: '' }));
vi.mock('./addresses.ts', () => address);
vi.mock('./credentials/deviceKey.ts', () => ({ createProofToken: vi.fn() }));

const http = createServer((_request, response) => response.end('{}'));
const server = new Server(http);
let handshakes: Record<string, unknown>[] = [];
let connections: ServerSocket[] = [];

beforeAll(async () => {
  server.on('connection', (connection) => {
    handshakes.push(connection.handshake.auth);
    connections.push(connection);
  });
  // Port 0 lets the system pick a free one.
  await new Promise<void>((resolve) => http.listen(0, '127.0.0.1', resolve));
  address.SOCKET_URL = `http://127.0.0.1:${(http.address() as AddressInfo).port}`;
  address.API_BASE_URL = address.SOCKET_URL;
  let proofs = 0;
  // Numbered, so that a proof that is used twice can be told from a fresh one.
  vi.mocked(createProofToken).mockImplementation(async () => `proof ${++proofs}`);
});
afterEach(() => {
  closeSocket();
  handshakes = [];
  connections = [];
});
afterAll(() => server.close());

/** Waits until the expectation holds, also on a slow machine. */
const until = (expectation: () => void) => vi.waitFor(expectation, 10_000);
const connected = (count: number) => until(() => expect(handshakes).toHaveLength(count));

describe('channel', () => {
  it('is one connection for all who ask, and reconnects with a fresh proof', async () => {
    const first = getSocket('a');
    expect(getSocket('a')).toBe(first);
    await connected(1);
    await until(() => expect(getSocket('a').connected).toBe(true));
    // Closes the transport beneath the socket, as a lost network would. After a regular disconnect
    // by the server the client would not reconnect by itself.
    connections[0]?.conn.close();
    await connected(2);
    expect(handshakes.map(({ token }) => token)).toEqual(['a', 'a']);
    expect(handshakes[0]?.proof).not.toBe(handshakes[1]?.proof);
  });

  it('comes back after a handshake that a wrong clock has spoilt', async () => {
    recordServerTime(Date.now() + 3_600_000);
    let refusals = 0;
    server.use((_socket, next) => {
      // Client and server share this process, so the server can read the client's clock offset. It
      // refuses while that is a minute or more, and lets later tests through once the clock is
      // corrected.
      if (Math.abs(getServerClockOffset()) < 60_000) return next();
      refusals += 1;
      // `channel.ts` compares this text exactly before it corrects the clock.
      next(new Error('Device proof has expired'));
    });
    getSocket('a');
    await connected(1);
    expect(refusals).toBe(1);
  });

  it('takes a new token with one reconnection, keeping its listeners', async () => {
    const heard = vi.fn();
    getSocket('a').on('social:friends-updated', heard);
    await connected(1);
    getSocket('b');
    await connected(2);
    // The second connection belongs to token `b`, while the listener was added under `a`.
    connections[1]?.emit('social:friends-updated');
    await until(() => expect(heard).toHaveBeenCalledOnce());
    expect(handshakes[1]).toMatchObject({ token: 'b' });
    expect(handshakes).toHaveLength(2);
  });

  it('never comes up with an old token whose proof was still being signed', async () => {
    let finishSigning = (_proof: string) => {};
    vi.mocked(createProofToken).mockReturnValueOnce(
      new Promise((resolve) => {
        finishSigning = resolve;
      }),
    );
    const socket = getSocket('a');
    // An open engine means that the handshake for `a` has begun and is waiting for its proof.
    await until(() => expect(socket.io.engine?.readyState).toBe('open'));
    getSocket('b');
    finishSigning('late');
    await connected(1);
    // The wait above ends with the first handshake; this leaves time for an unwanted second one to
    // arrive.
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(handshakes).toEqual([{ token: 'b', proof: expect.any(String) }]);
  });

  it('shakes hands once, however many ask meanwhile', async () => {
    const signing = new Promise<string>((resolve) => setTimeout(resolve, 200, 'slow'));
    vi.mocked(createProofToken).mockReturnValueOnce(signing);
    const socket = getSocket('a');
    await until(() => expect(socket.io.engine?.readyState).toBe('open'));
    // The socket is already active while its proof is being signed, so neither this call nor
    // `resumeSocket` connects again.
    getSocket('a');
    resumeSocket();
    await signing;
    await connected(1);
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(handshakes).toEqual([{ token: 'a', proof: 'slow' }]);
    expect(socket.connected).toBe(true);
  });

  it('leaves a handshake without a proof to the server', async () => {
    vi.mocked(createProofToken).mockRejectedValueOnce(new Error('no key'));
    getSocket('a');
    await connected(1);
    expect(handshakes).toEqual([{ token: 'a' }]);
  });

  it('pauses with its listeners and closes without them', async () => {
    // There is no socket yet, so this must do nothing.
    resumeSocket();
    const first = getSocket('a');
    await connected(1);
    pauseSocket();
    expect(first.connected).toBe(false);
    resumeSocket();
    await connected(2);
    closeSocket();
    expect(getSocket('a')).not.toBe(first);
    await connected(3);
  });

  it('closes the connections of attempts that are given up, as each would hold up the next ones', async () => {
    const { SOCKET_URL } = address;
    let open = 0;
    // Accepts connections but never answers, so every attempt hangs. Reading and discarding the
    // data lets the `close` event arrive, which keeps `open` correct.
    const silent = createTcpServer((connection) => {
      open += 1;
      connection.on('close', () => {
        open -= 1;
      });
      connection.resume();
    });
    await new Promise<void>((resolve) => silent.listen(0, '127.0.0.1', resolve));
    address.SOCKET_URL = `http://127.0.0.1:${(silent.address() as AddressInfo).port}`;
    const socket = getSocket('a');
    await until(() => expect(open).toBe(1));
    // The probe opens a second connection beside the hanging one. After 200 ms it gives up and
    // must close its own, which brings the count back to 1.
    expect(await canConnect(socket, 200)).toBe(false);
    await until(() => expect(open).toBe(1));
    // Pausing must also end the socket's own attempt, although it never got an id from the server.
    pauseSocket();
    await until(() => expect(open).toBe(0));
    silent.close();
    // The address object is shared, so the next test needs the working server again.
    address.SOCKET_URL = SOCKET_URL;
  });

  it('opens the daily-limit dialog for any room command', async () => {
    getSocket('a');
    await connected(1);
    connections[0]?.emit('room:error', { code: 'DAILY_GAME_LIMIT' });
    await until(() => expect(dailyLimitDialogStore.getState().dialog).toBe('limit'));
  });
});
