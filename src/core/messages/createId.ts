/** `crypto.randomUUID` exists on HTTPS pages and loopback hosts only. */
export const createId = (): string =>
  globalThis.crypto?.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2)}`;
