import { createPublicKey } from 'node:crypto';
import { z } from 'zod';
import type { DevicePublicKeyJwk } from '#runtime/rules/records/account.ts';

const coordinate = z.string().regex(/^[A-Za-z0-9_-]{43}$/);

function isOnCurve(key: DevicePublicKeyJwk): boolean {
  try {
    createPublicKey({ key: { ...key }, format: 'jwk' });
    return true;
  } catch {
    return false;
  }
}

/** The public half of a device's key; whatever else the sender put beside it is dropped. */
export const deviceKey = z
  .object(
    { kty: z.literal('EC'), crv: z.literal('P-256'), x: coordinate, y: coordinate },
    'Device key is invalid',
  )
  .refine(isOnCurve, 'Device key is invalid');
