import { createId } from '../messages/createId.ts';

/** An app store's record of one purchase, as its own signed text proves it. */
export interface StorePurchase {
  /** The store's product id: the same text as the server's product key. */
  sku?: string;
  /** The store's purchase token. */
  tokenId?: string;
  purchaseData?: string;
  signature?: string;
}

/** How the wrapper answers a call to a store. */
export interface StoreBridgeResult extends StorePurchase {
  requestId: string;
  type?: string;
  ok?: boolean;
  /** The store's own words about a failure. */
  message?: string;
  /** In answer to a query only. */
  purchases?: StorePurchase[];
}

declare global {
  interface Window {
    __nuvaroMyketResult?: (result: StoreBridgeResult) => void;
    __nuvaroBazaarResult?: (result: StoreBridgeResult) => void;
  }
}

interface Wait {
  resolve: (result: StoreBridgeResult) => void;
  reject: (error: unknown) => void;
  timer: ReturnType<typeof setTimeout>;
}

/** Matches a store's late answers to the calls that wait for them. */
export function createResultWaits(
  callbackName: '__nuvaroMyketResult' | '__nuvaroBazaarResult',
  timeoutText: string,
) {
  const waits = new Map<string, Wait>();

  function take(requestId: string): Wait | undefined {
    const wait = waits.get(requestId);
    clearTimeout(wait?.timer);
    waits.delete(requestId);
    return wait;
  }

  const receive = (result: StoreBridgeResult) => take(result.requestId)?.resolve(result);

  /** Calls the store with a new request id; an answer after the time limit is ignored. */
  return (limitMs: number, call: (requestId: string) => void) =>
    new Promise<StoreBridgeResult>((resolve, reject) => {
      window[callbackName] = receive;
      const requestId = createId();
      const timer = setTimeout(() => take(requestId)?.reject(new Error(timeoutText)), limitMs);
      waits.set(requestId, { resolve, reject, timer });
      try {
        call(requestId);
      } catch (error) {
        take(requestId)?.reject(error);
      }
    });
}
