/** Server time minus local time, as measured with the latest messages, oldest first. */
const offsets: number[] = [];
const maxOffsets = 12;
/** The same to the second, as the first answer told it: it holds until a message brings an exact one. */
let roughOffset = 0;

let pausedAt: number | null = null;

/** Every match message carries the server's time: each one makes the clock a little more exact. */
export function recordServerTime(serverTime: number | undefined, localTime = Date.now()) {
  if (serverTime === undefined || !Number.isFinite(serverTime) || serverTime <= 0) return;
  offsets.push(serverTime - localTime);
  if (offsets.length > maxOffsets) offsets.shift();
}

/** The median, so that single late messages do not move the clock. */
export function getServerClockOffset(): number {
  if (offsets.length === 0) return roughOffset;
  const sorted = [...offsets].sort((a, b) => a - b);
  const middle = Math.floor(sorted.length / 2);
  return sorted.length % 2 === 1 ? sorted[middle]! : Math.round((sorted[middle - 1]! + sorted[middle]!) / 2);
}

/** Milliseconds since the epoch on the server's clock: people set their phones hours and days wrong. */
export const getServerNow = () => Date.now() + getServerClockOffset();

/** Runs on through every setting of the device's clock, but stands still while the device sleeps. */
const getUptime = () => performance.now();

/** Headers name full seconds, and a server may write them a second late. */
const headerPrecisionMs = 2000;

/**
 * Starts a call; hand the returned function the answer's "Date" header. It was written while the call was under
 * way, so a clock that shows another time is wrong, and what was measured with it counts no more.
 */
export function timeCall() {
  const sentAt = Date.now();
  const sentUptime = getUptime();
  return (date: string | null) => {
    const writtenAt = Date.parse(date ?? '');
    if (Number.isNaN(writtenAt)) return;
    const waited = Math.max(Date.now() - sentAt, getUptime() - sentUptime);
    const late = getServerNow() - writtenAt;
    if (late >= -headerPrecisionMs && late <= waited + headerPrecisionMs) return;
    offsets.length = 0;
    roughOffset = Math.round(writtenAt + waited / 2 - Date.now());
  };
}

const jumpMs = 2000;

/** Calls back when the device's clock was set, or the device slept, until the returned function is called. */
export function watchDeviceClock(onJump: () => void): () => void {
  const readLead = () => Date.now() - getUptime();
  let lead = readLead();
  const timer = setInterval(() => {
    const before = lead;
    lead = readLead();
    if (Math.abs(lead - before) > jumpMs) onJump();
  }, 1000);
  return () => clearInterval(timer);
}

/** The match store calls this with every confirmed state: its `devPausedAt`, null while the match runs. */
export function holdGameClock(time: number | null) {
  pausedAt = time;
}

/** The time by which boards live: it stands still while a developer pause holds the match. */
export const getGameNow = (clock: () => number = getServerNow) => pausedAt ?? clock();
