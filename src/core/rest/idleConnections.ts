import { pause } from '../pause.ts';
import { buildApiUrl } from './client.ts';

/** Connections that a browser keeps for one host. */
const mostConnections = 6;

/**
 * Browsers keep idle connections for later requests and do not notice that the network has dropped them: each would
 * swallow a request. This uses all at once and aborts what has no answer after `patienceMs`, which closes the dead ones.
 * Returns whether the server has answered at all.
 */
export async function closeDeadConnections(patienceMs: number): Promise<boolean> {
  const uses = new AbortController();
  const use = async (_: unknown, index: number) => {
    const response = await fetch(buildApiUrl(`/health?${index}`), { cache: 'no-store', signal: uses.signal });
    // Only a connection whose response has been read is kept.
    await response.text();
  };
  const answers = Promise.allSettled(Array.from({ length: mostConnections }, use));
  await Promise.race([answers, pause(patienceMs)]);
  uses.abort();
  return (await answers).some(({ status }) => status === 'fulfilled');
}
