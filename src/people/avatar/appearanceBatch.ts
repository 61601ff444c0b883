/*
 * Collects requests for users' appearances and sends them together, one call for each session
 * token. The first request starts a timer; when it fires, the queue is emptied and each token's
 * list goes out as a batch that settles its own promises.
 */
import { postSubscriptionsStatus } from '#core/rest/payments.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Data that determine another user's frame. */
export interface UserAppearance {
  /** Undefined when the server sent nothing about the user. */
  hasSubscription?: boolean;
  frameSelection: string | null;
}

interface AppearanceRequest {
  userId: UserId;
  resolve: (appearance: UserAppearance) => void;
  reject: (error: unknown) => void;
}

/** Avatars that mount within this time share one request. */
const batchWindowMs = 24;

/** Pending requests by session token. */
let queue = new Map<string, AppearanceRequest[]>();

async function sendBatch(token: string, requests: AppearanceRequest[]) {
  try {
    // Repeated ids are sent once, while the loop below still answers each request.
    const userIds = [...new Set(requests.map((request) => request.userId))];
    const { statuses, avatarFrameSelections } = await postSubscriptionsStatus(token, userIds);
    for (const { userId, resolve } of requests) {
      resolve({
        hasSubscription: statuses[userId],
        frameSelection: avatarFrameSelections[userId] ?? null,
      });
    }
  } catch (error) {
    for (const { reject } of requests) reject(error);
  }
}

function flushAppearanceBatch() {
  const batches = queue;
  // The queue is replaced before sending, so a later request finds it empty and starts a new
  // timer.
  queue = new Map();
  for (const [token, requests] of batches) void sendBatch(token, requests);
}

export function requestUserAppearance(token: string, userId: UserId): Promise<UserAppearance> {
  return new Promise((resolve, reject) => {
    // This must be checked before the request is added. Later requests do not extend the window:
    // those made at 0 and 20 ms both leave at about 24 ms.
    if (queue.size === 0) setTimeout(flushAppearanceBatch, batchWindowMs);
    const requests = queue.get(token) ?? [];
    requests.push({ userId, resolve, reject });
    queue.set(token, requests);
  });
}
