/*
 * Accepts a JWK when its shape fits and Node's crypto can import it as a key.
 */
import { createPublicKey } from 'node:crypto';
import { z } from 'zod';
import type { DevicePublicKeyJwk } from '#rules/records/account.ts';

const message = 'Device key is invalid';
/**
 * 32 bytes fill 43 base64url characters without padding: 256 / 6, rounded up.
 */
const coordinate = z.string(message).regex(/^[A-Za-z0-9_-]{43}$/, message);

function isOnCurve(key: DevicePublicKeyJwk): boolean {
  try {
    // Throws when x and y are no point on the curve.
    createPublicKey({ key: { ...key }, format: 'jwk' });
    return true;
  } catch {
    return false;
  }
}

/** Public key of a device, as a JWK; other fields are dropped. */
export const deviceKey = z
  .object(
    { kty: z.literal('EC', message), crv: z.literal('P-256', message), x: coordinate, y: coordinate },
    message,
  )
  .refine(isOnCurve, message);
