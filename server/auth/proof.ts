import { createPublicKey, type KeyObject, verify } from 'node:crypto';
import { z } from 'zod';
import { Refusal } from '../refusal.ts';
import type { Session } from '../store/accounts.ts';
import { openUsedProofs } from './usedProofs.ts';

/** How far a device's clock may be off when it signs a proof. */
const freshnessMs = 5 * 60_000;

const header = Buffer.from('{"alg":"ES256","typ":"nuvaro-pop"}').toString('base64url');
const payloadShape = z.object({ iat: z.int(), jti: z.string().regex(/^[0-9a-f]{32}$/) });

const refuse = (reason: string) => new Refusal(`Device proof ${reason}`, 401);

function readPayload(text: string) {
  try {
    return payloadShape.safeParse(JSON.parse(Buffer.from(text, 'base64url').toString())).data;
  } catch {
    return undefined;
  }
}

const keys = new WeakMap<Session, KeyObject>();

function keyOf(session: Session): KeyObject {
  const known = keys.get(session);
  if (known) return known;
  const key = createPublicKey({ key: { ...session.publicKey }, format: 'jwk' });
  keys.set(session, key);
  return key;
}

/** Runs on the thread pool: verifying a signature takes longer than the rest of a short request. */
function isSignedBy(key: KeyObject, text: string, signature: string): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const options = { key, dsaEncoding: 'ieee-p1363' as const };
    verify('sha256', Buffer.from(text), options, Buffer.from(signature, 'base64url'), (error, isGood) =>
      error ? reject(error) : resolve(isGood),
    );
  });
}

export function createProofCheck(now: () => number, dataFolder: string) {
  const use = openUsedProofs(dataFolder, () => now() - freshnessMs);

  /** Throws unless this session's device signed the proof recently and it was not used before. */
  return async function checkProof(proof: string, session: Session): Promise<void> {
    const parts = proof.split('.');
    const [head, body, signature] = parts;
    if (parts.length !== 3 || head !== header || !body || !signature) throw refuse('is invalid');
    const payload = readPayload(body);
    if (!payload) throw refuse('is invalid');
    if (Math.abs(now() - payload.iat) > freshnessMs) throw refuse('has expired');
    if (!(await isSignedBy(keyOf(session), `${head}.${body}`, signature))) throw refuse('is invalid');
    if (!use(payload.iat, payload.jti)) throw refuse('was used before');
  };
}
