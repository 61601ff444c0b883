/*
 * Tests the sign-in codes against an in-memory store, a clock that the tests move by hand, and a
 * sender that only collects the codes. The helpers play a guessing stranger and the real owner, so
 * the limits per network, per number and over all networks can be counted.
 */
import { beforeEach, expect, test } from 'vitest';
import { openStore } from '../store.ts';
import { createDevice } from '../testPlayer.ts';
import { createCodes } from './codes.ts';

const phone = '+989120000001';
const { publicKeyJwk } = createDevice();
const minuteMs = 60_000;
let now: number;
let sent: string[];
let codes: ReturnType<typeof createCodes>;

beforeEach(() => {
  now = Date.parse('2026-12-01T12:00:00Z');
  sent = [];
  codes = createCodes({
    now: () => now,
    options: {},
    outside: { sendCode: async (_phone, code) => void sent.push(code) },
    store: openStore(':memory:'),
  });
});

/** Asks for a code and enters five wrong ones; returns how many of them were looked at. */
async function guess(network: string): Promise<number> {
  const challenge = await codes.request(phone, network).catch(() => null);
  if (!challenge) return 0;
  // Picks a code that surely differs from the one just sent.
  const wrong = sent.at(-1) === '111111' ? '222222' : '111111';
  let guesses = 0;
  for (let attempt = 0; attempt < 5; attempt += 1) {
    try {
      codes.verify(challenge.requestId, wrong, publicKeyJwk);
    } catch (error) {
      // Only this message means that the code was compared; refusals by a limit come earlier and
      // do not count.
      if (error instanceof Error && error.message === 'Invalid OTP code') guesses += 1;
    }
  }
  return guesses;
}

async function signIn(network: string): Promise<string> {
  const { requestId } = await codes.request(phone, network);
  return codes.verify(requestId, sent.at(-1) ?? '', publicKeyJwk).phone;
}

/** Each network guesses once a minute for an hour. */
async function attack(networks: string[]): Promise<number> {
  let guesses = 0;
  for (let minute = 0; minute < 60; minute += 1) {
    for (const network of networks) guesses += await guess(network);
    now += minuteMs;
  }
  // Takes back the last step, so the clock stands at the final round and the next request still
  // has a full minute to wait.
  now -= minuteMs;
  return guesses;
}

test("a stranger who asks for a code every minute and guesses does not lock out the number's owner", async () => {
  expect(await attack(['6.6.6.6'])).toBe(10);
  expect(sent).toHaveLength(10);
  await expect(codes.request(phone, '6.6.6.6')).rejects.toMatchObject({
    details: { retryAfter: minuteMs / 1000 },
  });
  expect(await signIn('5.5.5.5')).toBe(phone);
  now += minuteMs;
  expect(await signIn('6.6.6.6')).toBe(phone);
});

test('all networks together have a limit, too', async () => {
  // Thirty networks over sixty minutes make 1800 tries, of which 100 get a code.
  expect(await attack(Array.from({ length: 30 }, (_, index) => `6.6.6.${index}`))).toBe(100);
  expect(sent).toHaveLength(100);
  await expect(signIn('5.5.5.5')).rejects.toMatchObject({ status: 429 });
  now += 60 * minuteMs;
  expect(await signIn('5.5.5.5')).toBe(phone);
});

test('an attempt that is repeated gets the same answer and sends no second code; no other learns of it', async () => {
  const attempt = 'attempt of the owner';
  // Deliberately not awaited: the challenge is stored before the sending ends, so the second call
  // finds it and waits for the same message.
  const first = codes.request(phone, '5.5.5.5', attempt);
  // The first one is still being sent.
  const second = codes.request('0912 000 0001', '6.6.6.6', attempt);
  const { requestId } = await first;
  expect(await second).toEqual(await first);
  expect(sent).toHaveLength(1);
  // An empty or absent attempt id never matches an earlier request, so these count as new ones.
  for (const other of ['another attempt', '', undefined]) {
    await expect(codes.request(phone, '5.5.5.5', other)).rejects.toMatchObject({ status: 429 });
    expect((await codes.request(phone, `7.7.7.${other}`, other)).requestId).not.toBe(requestId);
  }
  expect((await codes.request('+989120000002', '5.5.5.5', attempt)).requestId).not.toBe(requestId);

  // Codes live five minutes, and one that ends exactly now is already over, so the same attempt
  // gets a new challenge.
  now += 5 * minuteMs;
  expect((await codes.request(phone, '5.5.5.5', attempt)).requestId).not.toBe(requestId);
});
