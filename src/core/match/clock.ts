/** Server time minus local time, as measured with the latest messages, oldest first. */
const offsets: number[] = [];
const maxOffsets = 12;

let pausedAt: number | null = null;

/** Every match message carries the server's time: each one makes the clock a little more exact. */
export function recordServerTime(serverTime: number | undefined, localTime = Date.now()) {
  if (serverTime === undefined || !Number.isFinite(serverTime) || serverTime <= 0) return;
  offsets.push(serverTime - localTime);
  if (offsets.length > maxOffsets) offsets.shift();
}

/** The median, so that single late messages do not move the clock. */
export function getServerClockOffset(): number {
  if (offsets.length === 0) return 0;
  const sorted = [...offsets].sort((a, b) => a - b);
  const middle = Math.floor(sorted.length / 2);
  return sorted.length % 2 === 1 ? sorted[middle]! : Math.round((sorted[middle - 1]! + sorted[middle]!) / 2);
}

/** Milliseconds since the epoch on the server's clock. */
export const getServerNow = () => Date.now() + getServerClockOffset();

/** The match store calls this with every confirmed state: its `devPausedAt`, null while the match runs. */
export function holdGameClock(time: number | null) {
  pausedAt = time;
}

/** The time by which boards live: it stands still while a developer pause holds the match. */
export const getGameNow = (clock: () => number = getServerNow) => pausedAt ?? clock();
