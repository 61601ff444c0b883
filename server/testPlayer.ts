/*
 * Starts a complete server inside the test process and plays its clients over HTTP and sockets. A
 * test awaits `startTestServer` and passes the result to `signIn`, which asks for a one-time code,
 * reads it from the collected codes instead of a phone and returns a player. That player holds a
 * token and a device key, and its requests and sockets send the token together with a newly signed
 * proof. Closing the server also clears away a data folder that was made for it.
 */
import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
  randomBytes,
  sign,
} from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io, type Socket } from 'socket.io-client';
import type { DevicePublicKeyJwk, SignedInAnswer, VerifyOtpAnswer } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerOptions } from './options.ts';
import type { Outside } from './outside/outside.ts';
import { userOrRefuse } from './players/account.ts';
import { createSentCodes } from './sentCodes.ts';
import { type RunningServer, startServer } from './server.ts';
import type { User } from './store/accounts.ts';

/** A real server on a free port with its own folder, for tests. */
export interface TestServer extends RunningServer, Reachable {
  /** Changes an account directly in the store. */
  give(player: { id: UserId }, traits: Partial<User>): void;
}

/** What a test client needs to know of a server. */
export interface Reachable {
  url: string;
  /** The one-time code that was sent to this phone number last. */
  readCode(phone: string): Promise<string>;
}

export async function startTestServer(
  options: Partial<ServerOptions> = {},
  outside: Partial<Outside> = {},
): Promise<TestServer> {
  // Without a folder in `options`, each server gets a new one, so tests share no records.
  const dataFolder = options.dataFolder ?? mkdtempSync(join(tmpdir(), 'nuvaro-test-'));
  const codes = createSentCodes();
  // Port 0 lets the system pick a free port, which `server.port` tells afterwards. `dataFolder`
  // comes after `options`, so an explicit undefined there cannot replace the chosen folder. A
  // `sendCode` in `outside` replaces the collecting one, and `readCode` then learns of no codes.
  const server = await startServer(
    { port: 0, host: '127.0.0.1', page: null, isProduction: false, ...options, dataFolder },
    { sendCode: async (phone, code) => codes.add(phone, code), ...outside },
  );
  return {
    ...server,
    url: `http://127.0.0.1:${server.port}`,
    readCode: codes.read,
    give({ id }, traits) {
      const { store } = server.context;
      store.users.put({ ...userOrRefuse(store, id), ...traits });
    },
    async close() {
      await server.close();
      // Deleted only after the server has stopped, and only if it was made here: a folder from
      // `options` stays, so that another server can start on the same records.
      if (!options.dataFolder) rmSync(dataFolder, { recursive: true, force: true });
    },
  };
}

export interface Device {
  /** PEM. */
  privateKey: string;
  publicKeyJwk: DevicePublicKeyJwk;
  /** A proof as the client makes it; `claims` override its payload. */
  prove(claims?: { iat?: number; jti?: string }): string;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

/**
 * Builds header, payload and signature, each in base64url and joined by dots. `claims` come last,
 * so a test can repeat a `jti` or send an old `iat`, which is in milliseconds here.
 */
function signProof(privateKey: KeyObject, claims: object): string {
  const payload = { iat: Date.now(), jti: randomBytes(16).toString('hex'), ...claims };
  const text = `${encode({ alg: 'ES256', typ: 'nuvaro-pop' })}.${encode(payload)}`;
  // ES256 wants the two 32-byte halves of the signature side by side; Node's default would be DER.
  const signature = sign('sha256', Buffer.from(text), { key: privateKey, dsaEncoding: 'ieee-p1363' });
  return `${text}.${signature.toString('base64url')}`;
}

const newPrivateKey = () =>
  generateKeyPairSync('ec', { namedCurve: 'P-256' })
    .privateKey.export({ type: 'pkcs8', format: 'pem' })
    .toString();

/**
 * With the `privateKey` of an earlier device it makes the same key pair again.
 */
export function createDevice(pem = newPrivateKey()): Device {
  const privateKey = createPrivateKey(pem);
  const { x = '', y = '' } = createPublicKey(privateKey).export({ format: 'jwk' });
  return {
    privateKey: pem,
    publicKeyJwk: { kty: 'EC', crv: 'P-256', x, y },
    prove: (claims = {}) => signProof(privateKey, claims),
  };
}

export interface Reply<T> {
  status: number;
  body: T;
  headers: Headers;
}

/**
 * Error statuses are returned, not thrown, so that tests can check refusals.
 */
export async function call<T>(
  { url }: Pick<Reachable, 'url'>,
  method: string,
  path: string,
  body?: unknown,
  headers: Record<string, string> = {},
): Promise<Reply<T>> {
  // A form goes without a content type, as `fetch` has to add the one with the multipart boundary.
  const isForm = body instanceof FormData;
  const response = await fetch(`${url}/api${path}`, {
    method,
    headers: isForm || body === undefined ? headers : { 'Content-Type': 'application/json', ...headers },
    body: isForm || body === undefined ? body : JSON.stringify(body),
  });
  const text = await response.text();
  return { status: response.status, headers: response.headers, body: text ? JSON.parse(text) : undefined };
}

export interface TestPlayer {
  id: UserId;
  token: string;
  device: Device;
  call<T>(method: string, path: string, body?: unknown): Promise<Reply<T>>;
  /** Opens a socket, which the test has to close. */
  connect(): Socket;
}

export function createPlayer(
  server: Pick<Reachable, 'url'>,
  { token, user }: { token: string; user: { id: UserId } },
  device: Device,
): TestPlayer {
  return {
    id: user.id,
    token,
    device,
    call: (method, path, body) =>
      call(server, method, path, body, { Authorization: `Bearer ${token}`, 'x-pop': device.prove() }),
    connect: () =>
      io(server.url, {
        transports: ['websocket'],
        forceNew: true,
        reconnectionDelay: 20,
        // As a function it runs for every connection attempt, so a reconnect gets a proof of its
        // own too.
        auth: (send) => send({ token, proof: device.prove() }),
      }),
  };
}

/** Signs in with a one-time code; a new number is registered under `fullName`. */
export async function signIn(
  server: Reachable,
  phone: string,
  fullName = 'بازیکن',
  device = createDevice(),
): Promise<TestPlayer> {
  const { requestId } = (await call<{ requestId: string }>(server, 'POST', '/auth/login', { phone })).body;
  const code = await server.readCode(phone);
  const { publicKeyJwk } = device;
  const proved = await call<VerifyOtpAnswer>(server, 'POST', '/auth/verify-otp', {
    requestId,
    code,
    publicKeyJwk,
  });
  // A known number is signed in already, and `fullName` goes unused.
  if (!proved.body.needsProfile) return createPlayer(server, proved.body, device);
  const registration = { ...proved.body, fullName, publicKeyJwk, appSource: 'web' };
  const { body } = await call<SignedInAnswer>(server, 'POST', '/auth/complete-registration', registration);
  return createPlayer(server, body, device);
}
