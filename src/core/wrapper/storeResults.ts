import { createId } from '../messages/createId.ts';

/** An app store's record of one purchase, as in its signed JSON. */
export interface StorePurchase {
  /** The store's product id; equal to the server's product key. */
  sku?: string;
  /** The store's purchase token. */
  tokenId?: string;
  purchaseData?: string;
  signature?: string;
}

/** The wrapper's answer to a store call. */
export interface StoreBridgeResult extends StorePurchase {
  requestId: string;
  type?: string;
  ok?: boolean;
  /** The store's error message. */
  message?: string;
  /** Only for a query of open purchases. */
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

/** Assigns a store's asynchronous answers to the calls that wait for them. */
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
