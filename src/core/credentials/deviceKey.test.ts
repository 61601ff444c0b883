/*
 * Runs the device key module against an in-memory IndexedDB and the real Web Crypto interface. A
 * test loads the module anew to stand for a page load: what the module holds in memory is lost,
 * while the database, a global outside the module, stays. Keys are therefore compared across two
 * loads, and stored values are set or read directly through the database functions.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { readAuthValue, writeAuthValue } from './authDatabase.ts';

const bytesOf = (part: string) => Buffer.from(part, 'base64url');

/** Loads a new instance of the module, as a page load does. */
async function loadPage() {
  vi.resetModules();
  return import('./deviceKey.ts');
}

beforeEach(() => {
  // A new factory has no databases, so a pair stored by one test cannot satisfy the next.
  globalThis.indexedDB = new IDBFactory();
});

describe('device key', () => {
  it('is made once, however many ask, and outlives the page', async () => {
    const generate = vi.spyOn(crypto.subtle, 'generateKey');
    const firstPage = await loadPage();
    const keys = await Promise.all([1, 2, 3].map(() => firstPage.exportDevicePublicKeyJwk()));
    const reloaded = await loadPage();
    keys.push(await reloaded.exportDevicePublicKeyJwk());
    // The three calls share one pending promise, and the reloaded module finds the stored pair, so
    // four exports need one generation.
    expect(generate).toHaveBeenCalledTimes(1);
    expect(new Set(keys.map((key) => key.x)).size).toBe(1);
    expect(Object.keys(keys[0] ?? {})).toEqual(['kty', 'crv', 'x', 'y']);
    const { privateKey } = await reloaded.getDeviceKeyPair();
    // The pair is generated as non-extractable, and that still holds after it was read back from
    // the database.
    await expect(crypto.subtle.exportKey('jwk', privateKey)).rejects.toThrow();
  });

  it('replaces a stored pair that lacks a key', async () => {
    await writeAuthValue('deviceKeyPair', { publicKey: 'half' });
    const page = await loadPage();
    const { x } = await page.exportDevicePublicKeyJwk();
    // A P-256 coordinate has 32 bytes, which is 43 base64url characters without padding.
    expect(x).toHaveLength(43);
    expect(await readAuthValue('deviceKeyPair')).toHaveProperty('privateKey');
  });

  it('signs proofs that the public key verifies', async () => {
    const page = await loadPage();
    const [first, second] = await Promise.all([page.createProofToken(), page.createProofToken()]);
    expect(first).not.toBe(second);
    const [header = '', payload = '', signature = ''] = first.split('.');
    expect(bytesOf(header).toString()).toBe('{"alg":"ES256","typ":"nuvaro-pop"}');
    const claims = JSON.parse(bytesOf(payload).toString());
    expect(Object.keys(claims)).toEqual(['iat', 'jti']);
    expect(Math.abs(Date.now() - claims.iat)).toBeLessThan(5000);
    expect(claims.jti).toMatch(/^[0-9a-f]{32}$/);
    const isGood = await crypto.subtle.verify(
      { name: 'ECDSA', hash: 'SHA-256' },
      (await page.getDeviceKeyPair()).publicKey,
      bytesOf(signature),
      Buffer.from(`${header}.${payload}`),
    );
    expect(isGood).toBe(true);
  });

  it('tries again after a failure', async () => {
    const page = await loadPage();
    // Fails a single call; after it the spy passes calls to the real method again.
    vi.spyOn(crypto.subtle, 'generateKey').mockRejectedValueOnce(new Error('busy'));
    await expect(page.createProofToken()).rejects.toMatchObject({ kind: 'device_key' });
    await expect(page.createProofToken()).resolves.toContain('.');
  });
});
