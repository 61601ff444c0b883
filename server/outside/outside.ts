import type { ServerOptions } from '../options.ts';
import type { Store } from '../store.ts';
import { createPush, type SendPush } from './push.ts';
import { createTestStores, refusePurchase, type VerifyPurchase } from './storeBilling.ts';
import { printCode, refuseCode, type SendCode } from './textMessages.ts';

/** Every service beyond this server. Tests put their own in place. */
export interface Outside {
  sendCode: SendCode;
  sendPush: SendPush;
  /** The key that browsers subscribe with. */
  pushPublicKey: string;
  verifyPurchase: VerifyPurchase;
  /** The web gateway is a page of this server, where nobody pays. */
  hasTestGateway: boolean;
}

export function connectOutside({ dataFolder, isProduction }: ServerOptions, store: Store): Outside {
  const push = createPush(store);
  return {
    sendCode: isProduction ? refuseCode : printCode,
    sendPush: push.send,
    pushPublicKey: push.publicKey,
    verifyPurchase: isProduction ? refusePurchase : createTestStores(dataFolder),
    hasTestGateway: !isProduction,
  };
}
