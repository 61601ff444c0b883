import type { ServerOptions } from '../options.ts';
import type { Store } from '../store.ts';
import { type AiGateway, connectAi } from './aiGateway.ts';
import { createPush, type SendPush } from './push.ts';
import { createTestStores, refusePurchase, type VerifyPurchase } from './storeBilling.ts';
import { createTestMessages, noMessages, type TextMessages } from './textMessages.ts';

/** Adapters to services outside this server. Tests replace them. */
export interface Outside extends TextMessages {
  sendPush: SendPush;
  /** The public key that browsers need to subscribe. */
  pushPublicKey: string;
  verifyPurchase: VerifyPurchase;
  /** True when the payment gateway is the test page of this server, where nobody pays. */
  hasTestGateway: boolean;
  ai: AiGateway;
}

export function connectOutside({ dataFolder, isProduction }: ServerOptions, store: Store): Outside {
  const push = createPush(store);
  return {
    ...(isProduction ? noMessages : createTestMessages(store)),
    sendPush: push.send,
    pushPublicKey: push.publicKey,
    verifyPurchase: isProduction ? refusePurchase : createTestStores(dataFolder),
    hasTestGateway: !isProduction,
    ai: connectAi(isProduction),
  };
}
