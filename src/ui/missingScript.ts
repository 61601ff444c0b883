import { buildApiUrl, fetchWithin } from '#core/rest/client.ts';

const reloadedAtKey = 'nuvaro:reloaded-for-script';
/** A script that is missing again so soon after a reload is not on the server. */
const shortestGapMs = 60_000;
const patienceMs = 5000;

/** Why a page could not be shown: its code did not load. */
export class MissingScript extends Error {
  constructor(cause: unknown) {
    super(`A page's code did not load: ${cause}`, { cause });
  }
}

function mayReload(): boolean {
  try {
    const isRecent = Date.now() - Number(sessionStorage.getItem(reloadedAtKey)) < shortestGapMs;
    if (!isRecent) sessionStorage.setItem(reloadedAtKey, String(Date.now()));
    return !isRecent;
  } catch {
    return false;
  }
}

/** iPhones keep the failure of a preloaded script over reloads, until something else requests the file. */
function requestScriptsAgain() {
  const links = document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]');
  return Promise.allSettled([...links].map(({ href }) => fetchWithin(patienceMs, href)));
}

/**
 * Browsers do not request a script again that once failed to load, even when the network is back: the page has to be
 * reloaded. Returns false when that would not help.
 */
export async function reloadForScript(): Promise<boolean> {
  const isOnline = await fetchWithin(patienceMs, buildApiUrl('/health')).then(
    ({ ok }) => ok,
    () => false,
  );
  if (!isOnline) return false;
  // Also before the reload that the user is offered.
  await requestScriptsAgain();
  if (!mayReload()) return false;
  location.reload();
  return true;
}
