import { isNativeShell } from './platform.ts';

declare global {
  interface ImportMetaEnv {
    readonly VITE_MEDIA_BASE?: string;
    /** Media of the default server, for the page that the Android wrapper brings along. */
    readonly VITE_NATIVE_MEDIA_BASE?: string;
  }
}

/** Where media lie, without a closing slash. */
export function getMediaBase(): string {
  const setting = import.meta.env.VITE_MEDIA_BASE?.trim();
  if (setting) return setting.replace(/\/$/, '');
  const nativeDefault = import.meta.env.VITE_NATIVE_MEDIA_BASE?.trim();
  if (nativeDefault && isNativeShell()) return nativeDefault.replace(/\/$/, '');
  return `${globalThis.location?.origin ?? ''}/media`;
}
