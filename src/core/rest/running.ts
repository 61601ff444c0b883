/** Requests in progress, with the token of their session; empty for those that outlive or need none. */
const running = new Map<AbortController, string>();
let endingToken = '';

/** Reason of an abort: the connection that carried the request is dead, although the network works. */
export class DeadLineError extends Error {}

/** Makes the request known until its work is done. */
export async function whileRunning<Result>(
  request: AbortController,
  token: string,
  work: () => Promise<Result>,
): Promise<Result> {
  running.set(request, token);
  if (token && token === endingToken) request.abort();
  try {
    return await work();
  } finally {
    running.delete(request);
  }
}

/** Call it before the server ends a session, as it would refuse all other requests of this session from then on. */
export function dropRequests(token: string) {
  endingToken = token;
  for (const [request, owner] of running) if (owner === token) request.abort();
}

/** Ends everything that was sent on connections that are dead now. */
export function giveUpRequests() {
  for (const request of running.keys()) request.abort(new DeadLineError());
}
