const configuredApi: string | undefined = import.meta.env.VITE_API_BASE_URL;
const configuredSocket: string | undefined = import.meta.env.VITE_SOCKET_URL;
const configuredUploadHosts: string | undefined = import.meta.env.VITE_UPLOAD_HOSTS;

/** Undefined outside a browser: in tests and tools. */
const page = globalThis.location as Location | undefined;

/** Null for what is no absolute URL. Safari has `URL.canParse` only since version 17. */
export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

const loopbackHosts = ['localhost', '127.0.0.1', '[::1]'];

/** Without a trailing slash. The API has the page's origin unless the build sets another one. */
export const API_BASE_URL = configuredApi?.trim().replace(/\/$/, '') || `${page?.origin ?? ''}/api`;

/** Origin of the socket connection; empty for the page's own. */
export const SOCKET_URL =
  configuredSocket?.trim() || (API_BASE_URL.startsWith('http') ? new URL(API_BASE_URL).origin : '');

/** The name shown to users when the server can't be reached. */
export const apiHostName = API_BASE_URL.startsWith('http') ? new URL(API_BASE_URL).hostname : '';

export const isLoopbackHost = (hostname: string) => loopbackHosts.includes(hostname);

function findUploadHosts(): string[] {
  if (configuredUploadHosts?.trim()) return configuredUploadHosts.split(',').map((host) => host.trim());
  // In development, page and server may use different loopback names, such as localhost and 127.0.0.1.
  return page && !isLoopbackHost(page.hostname) ? [page.hostname] : loopbackHosts;
}

/** Hosts from which users' media may be loaded. */
export const uploadHosts = findUploadHosts();

export const isUploadHost = (hostname: string) => uploadHosts.includes(hostname);
