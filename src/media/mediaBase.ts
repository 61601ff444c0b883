import { isNativeShell } from './platform.ts';

declare global {
  interface ImportMetaEnv {
    readonly VITE_MEDIA_BASE?: string;
    /** Origin of the default media server, for the page that is bundled with the Android app. */
    readonly VITE_NATIVE_MEDIA_BASE?: string;
  }
}

/** Base URL of all media, without a trailing slash. */
export function getMediaBase(): string {
  const setting = import.meta.env.VITE_MEDIA_BASE?.trim();
  if (setting) return setting.replace(/\/$/, '');
  const nativeDefault = import.meta.env.VITE_NATIVE_MEDIA_BASE?.trim();
  if (nativeDefault && isNativeShell()) return nativeDefault.replace(/\/$/, '');
  return `${globalThis.location?.origin ?? ''}/media`;
}
