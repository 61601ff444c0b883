import type { UserId } from '#rules/records/ids.ts';

/** JavaScript interface of the Android wrapper. Builds differ, so any method may be missing. */
export interface AndroidBridge {
  getPaymentChannel?: () => string;
  /** Answers arrive later, through the global functions `__nuvaroMyketResult` and `__nuvaroBazaarResult`. */
  purchaseMyketProduct?: (sku: string, orderId: string, requestId: string) => void;
  consumeMyketPurchase?: (purchaseData: string, signature: string, requestId: string) => void;
  queryMyketPurchases?: (requestId: string) => void;
  purchaseBazaarProduct?: (sku: string, orderId: string, requestId: string) => void;
  consumeBazaarPurchase?: (tokenId: string, requestId: string) => void;
  queryBazaarPurchases?: (requestId: string) => void;
  requestNotificationPermission?: () => void;
  /** JSON text of the wrapper's own public key. */
  getCompanionPublicKeyJwk?: () => string;
  setCompanionToken?: (companionToken: string, apiUrl: string, socketUrl: string, userId: UserId) => void;
  clearCompanionToken?: () => void;
  requestIgnoreBatteryOptimizations?: () => void;
  startMessageService?: () => void;
  stopMessageService?: () => void;
  showMessageNotification?: (title: string, body: string, senderId: UserId) => void;
  openInChrome?: (url: string) => void;
  openStoreUpdate?: () => void;
  exitApp?: () => void;
}

declare global {
  interface Window {
    NuvaroAndroid?: AndroidBridge;
  }
}

export const getAndroidBridge = (): AndroidBridge | undefined => globalThis.window?.NuvaroAndroid;
