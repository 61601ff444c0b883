const configuredApi: string | undefined = import.meta.env.VITE_API_BASE_URL;
const configuredSocket: string | undefined = import.meta.env.VITE_SOCKET_URL;
const configuredUploadHosts: string | undefined = import.meta.env.VITE_UPLOAD_HOSTS;

/** Absent where no page is: in tests and tools. */
const page = globalThis.location as Location | undefined;

const loopbackHosts = ['localhost', '127.0.0.1', '[::1]'];

/** Without a trailing slash; one origin serves page and API unless the build says otherwise. */
export const API_BASE_URL = configuredApi?.trim().replace(/\/$/, '') || `${page?.origin ?? ''}/api`;

/** Origin of the real-time channel; empty stands for the page's own. */
export const SOCKET_URL =
  configuredSocket?.trim() || (API_BASE_URL.startsWith('http') ? new URL(API_BASE_URL).origin : '');

/** The name shown to users when the server can't be reached. */
export const apiHostName = API_BASE_URL.startsWith('http') ? new URL(API_BASE_URL).hostname : '';

export const isLoopbackHost = (hostname: string) => loopbackHosts.includes(hostname);

function findUploadHosts(): string[] {
  if (configuredUploadHosts?.trim()) return configuredUploadHosts.split(',').map((host) => host.trim());
  // A development page and its server may use different names of the same machine.
  return page && !isLoopbackHost(page.hostname) ? [page.hostname] : loopbackHosts;
}

/** Hosts whose media is trusted. */
export const uploadHosts = findUploadHosts();

export const isUploadHost = (hostname: string) => uploadHosts.includes(hostname);
