import { createPublicKey, generateKeyPairSync, verify } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { z } from 'zod';
import { Refusal } from '../refusal.ts';

export interface StoreProof {
  tokenId: string;
  /** The purchase as text, signed by the store. */
  purchaseData: string;
  signature: string;
}

/**
 * Returns the id of the purchased product, or null when the proof is invalid. Throws while the store cannot be reached:
 * the purchase stays open on the phone, which sends it again.
 */
export type VerifyPurchase = (channel: 'myket' | 'bazaar', proof: StoreProof) => Promise<string | null>;

export const refusePurchase: VerifyPurchase = async () => {
  throw new Refusal('بررسی خرید در حال حاضر ممکن نیست. بعداً دوباره تلاش کنید.', 503);
};

const purchaseShape = z.object({
  store: z.enum(['myket', 'bazaar']),
  productId: z.string(),
  purchaseToken: z.string(),
});

function readPurchase(text: string) {
  try {
    return purchaseShape.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}

/**
 * Stands in for both app stores: accepts purchases signed with a key that the first start writes to the data folder,
 * where a simulated phone reads it.
 */
export function createTestStores(dataFolder: string): VerifyPurchase {
  const path = join(dataFolder, 'test-store-key.pem');
  if (!existsSync(path)) {
    const { privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
    // Renamed, so that an interrupted start leaves no incomplete key.
    const draft = `${path}.draft`;
    writeFileSync(draft, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600, flush: true });
    renameSync(draft, path);
  }
  const publicKey = createPublicKey(readFileSync(path));
  return async (channel, { purchaseData, signature, tokenId }) => {
    const purchase = readPurchase(purchaseData);
    const isSigned = verify('sha256', Buffer.from(purchaseData), publicKey, Buffer.from(signature, 'base64'));
    // Both stores share one key, so a purchase must name the store that it is for.
    const isOwn = purchase?.store === channel && purchase.purchaseToken === tokenId;
    return isSigned && isOwn ? purchase.productId : null;
  };
}
