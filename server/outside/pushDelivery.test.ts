/*
 * Sends real web pushes to a local HTTPS server and decrypts them with keys that only the
 * simulated browser holds. A subscription's URL ends in the status that the service shall answer
 * with, so each test chooses success, an ended subscription or a failure by number. The service
 * stores what it could decrypt in `received`, where the tests look at the last entry.
 * Subscriptions can be built only after beforeAll, which learns the port.
 */
import { createDecipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto';
import { createServer, type Server } from 'node:https';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { certificateFor } from '../network.ts';
import type { PushSubscription } from '../store/accounts.ts';
import { startTestServer, type TestServer } from '../testPlayer.ts';
import { createPush, type PushPayload } from './push.ts';

/* A push service and its browser: a message must be readable with the browser's keys alone. */

const browser = createECDH('prime256v1');
browser.generateKeys();
/**
 * The subscription's shared secret. Together with the public key it goes to the sender, and both
 * are needed to derive the message key.
 */
const secret = randomBytes(16);

/**
 * Takes the salt first, while hkdfSync expects the key before the salt.
 */
const derive = (salt: Buffer, key: Buffer, info: Buffer | string, length: number) =>
  Buffer.from(hkdfSync('sha256', key, salt, info, length));

/** Decrypts one record of the encoding "aes128gcm": salt, record size, sender's key, ciphertext. */
function open(message: Buffer): PushPayload {
  const salt = message.subarray(0, 16);
  // The header has 16 bytes of salt, 4 of record size and 1 for the key's length, so the key
  // begins at 21. An uncompressed P-256 key has 65 bytes, which puts the ciphertext at 86.
  const sealedAt = 21 + message.readUInt8(20);
  const senderKey = message.subarray(21, sealedAt);
  // The browser's key must come before the sender's; in another order the derived key differs and
  // decryption fails.
  const purpose = Buffer.concat([Buffer.from('WebPush: info\0'), browser.getPublicKey(), senderKey]);
  const key = derive(secret, browser.computeSecret(senderKey), purpose, 32);
  const contentKey = derive(salt, key, 'Content-Encoding: aes128gcm\0', 16);
  const opener = createDecipheriv(
    'aes-128-gcm',
    contentKey,
    derive(salt, key, 'Content-Encoding: nonce\0', 12),
  );
  // The last 16 bytes are the authentication tag. With a wrong key or a changed message, final()
  // throws.
  opener.setAuthTag(message.subarray(-16));
  const text = Buffer.concat([opener.update(message.subarray(sealedAt, -16)), opener.final()]).toString();
  // A byte of value 2 marks the end of the text in the last record, and only padding may follow
  // it.
  return JSON.parse(text.slice(0, text.lastIndexOf('\u0002')));
}

const received: { authorization?: string; size: number; payload: PushPayload }[] = [];
let game: TestServer;
let service: Server;
let port: number;

beforeAll(async () => {
  game = await startTestServer();
  const { cert, key } = await certificateFor(game.context.store, '127.0.0.1', Date.now());
  service = createServer({ cert, key }, async (request, response) => {
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(part);
    const message = Buffer.concat(parts);
    const { authorization } = request.headers;
    received.push({ authorization, size: message.length, payload: open(message) });
    // The path "/410" becomes status 410.
    response.writeHead(Number(request.url?.slice(1))).end();
  });
  // Port 0 lets the system choose a free port, which is read back below.
  await new Promise<void>((resolve) => service.listen(0, '127.0.0.1', resolve));
  const address = service.address();
  port = typeof address === 'object' && address ? address.port : 0;
});
afterAll(async () => {
  service.close();
  await game.close();
});

const subscriptionAt = (status: number): PushSubscription => ({
  id: `https://127.0.0.1:${port}/${status}`,
  userId: 'user',
  sessionId: 'session',
  keys: { p256dh: browser.getPublicKey('base64url'), auth: secret.toString('base64url') },
});
const payload: PushPayload = {
  type: 'direct-message',
  title: 'سارا',
  body: 'سلام',
  friendId: 'x',
  tag: 'dm:x',
};

test('a message arrives sealed for its browser and signed by this server', async () => {
  // These options replace the default ones as a whole, including the lookup that refuses private
  // addresses, and they accept the local certificate.
  const { publicKey, send } = createPush(game.context.store, { rejectUnauthorized: false });
  expect(await send(subscriptionAt(201), payload)).toBe('sent');
  expect(received.at(-1)?.payload).toEqual(payload);
  expect(received.at(-1)?.authorization).toContain(`k=${publicKey}`);

  expect(await send(subscriptionAt(410), payload)).toBe('gone');
  // Only 404 and 410 mean that a subscription has ended; other failures reach the caller as
  // errors.
  await expect(send(subscriptionAt(500), payload)).rejects.toThrow();

  // At 4 bytes each, 3000 crowns take 12,000 bytes. Shortened to 299 crowns and an ellipsis they
  // take 1199, and the pattern's u flag makes sure that no crown was cut in half.
  const long = '👑'.repeat(3000);
  expect(await send(subscriptionAt(201), { ...payload, body: long })).toBe('sent');
  expect(received.at(-1)?.size).toBeLessThanOrEqual(4096);
  expect(received.at(-1)?.payload.body).toMatch(/^(👑)+…$/u);
});

test('a service in the own network is not called', async () => {
  const { send } = createPush(game.context.store);
  // A host name is needed here, because Node calls the lookup function for names and not for
  // literal addresses.
  const inside = { ...subscriptionAt(201), id: `https://localhost:${port}/201` };
  await expect(send(inside, payload)).rejects.toThrow('private network');
});
