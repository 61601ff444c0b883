/*
 * Keeps one ECDSA key pair for the device and signs proof tokens with it. Both exported operations
 * get the pair through one shared promise, which reads it from the database or generates and
 * stores it at the first request. Errors from key work pass through a common conversion before
 * they reach the caller.
 */
import type { DevicePublicKeyJwk } from '#rules/records/account.ts';
import { getServerNow } from '../match/clock.ts';
import { readAuthValue, writeAuthValue } from './authDatabase.ts';
import { credentialError, toDeviceAuthError } from './deviceAuthError.ts';

const keyAlgorithm = { name: 'ECDSA', namedCurve: 'P-256' };
const signAlgorithm = { name: 'ECDSA', hash: 'SHA-256' };

/** Browsers offer it on HTTPS pages and loopback hosts only. */
export function requireSigningInterface(): SubtleCrypto {
  const signing = globalThis.crypto?.subtle;
  if (!signing) throw credentialError('webcrypto_unavailable');
  return signing;
}

function isKeyPair(value: unknown): value is CryptoKeyPair {
  // The stored value has no guaranteed shape. Keys that are present but null are refused as well,
  // and a new pair is then generated.
  return (
    typeof value === 'object' &&
    value !== null &&
    'privateKey' in value &&
    'publicKey' in value &&
    Boolean(value.privateKey && value.publicKey)
  );
}

async function loadOrCreateDeviceKeyPair(): Promise<CryptoKeyPair> {
  const signing = requireSigningInterface();
  const stored = await readAuthValue('deviceKeyPair');
  if (isKeyPair(stored)) return stored;
  // `false` makes the private key non-extractable. Web Crypto keeps a generated public key
  // exportable regardless, which the JWK export relies on.
  const created = await signing.generateKey(keyAlgorithm, false, ['sign', 'verify']).catch(deviceKeyFailure);
  await writeAuthValue('deviceKeyPair', created);
  return created;
}

/**
 * It never resolves, so `Promise<never>` fits the return type of every caller.
 */
async function deviceKeyFailure(error: unknown): Promise<never> {
  throw await toDeviceAuthError(error, 'device_key');
}

let pendingKeyPair: Promise<CryptoKeyPair> | null = null;

/** Returns the same key pair to all callers until the page is reloaded. A failure is not cached. */
export function getDeviceKeyPair(): Promise<CryptoKeyPair> {
  // The assignment happens before anything is awaited, so simultaneous callers cannot generate two
  // pairs. After a failure those already waiting get the same error, and the next call starts
  // afresh.
  pendingKeyPair ??= loadOrCreateDeviceKeyPair().catch((error: unknown) => {
    pendingKeyPair = null;
    throw error;
  });
  return pendingKeyPair;
}

export async function exportDevicePublicKeyJwk(): Promise<DevicePublicKeyJwk> {
  const signing = requireSigningInterface();
  try {
    const { publicKey } = await getDeviceKeyPair();
    const { kty, crv, x, y } = await signing.exportKey('jwk', publicKey);
    if (kty !== 'EC' || crv !== 'P-256' || !x || !y) throw credentialError('device_key');
    return { kty, crv, x, y };
  } catch (error) {
    return deviceKeyFailure(error);
  }
}

/**
 * The bytes fb ff become "+/8=" and then "-_8". Each byte is spread into an argument of its own,
 * so this suits short inputs.
 */
const base64Url = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '');

const utf8 = new TextEncoder();
const proofHeader = base64Url(utf8.encode('{"alg":"ES256","typ":"nuvaro-pop"}'));

function randomHex(byteCount: number) {
  const bytes = crypto.getRandomValues(new Uint8Array(byteCount));
  // Without the padding, byte 5 would give "5" instead of "05" and the length would vary; 16 bytes
  // give 32 digits.
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** Signs a single-use proof that the request comes from this device. */
export async function createProofToken(): Promise<string> {
  const signing = requireSigningInterface();
  try {
    const { privateKey } = await getDeviceKeyPair();
    // `iat` is in milliseconds, unlike the seconds of a standard JWT.
    const payload = JSON.stringify({ iat: Math.round(getServerNow()), jti: randomHex(16) });
    const signed = `${proofHeader}.${base64Url(utf8.encode(payload))}`;
    const signature = await signing.sign(signAlgorithm, privateKey, utf8.encode(signed));
    return `${signed}.${base64Url(new Uint8Array(signature))}`;
  } catch (error) {
    return deviceKeyFailure(error);
  }
}
