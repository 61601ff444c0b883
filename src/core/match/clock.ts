/** Server time minus local time in milliseconds, one entry for each recent message, oldest first. */
const offsets: number[] = [];
const maxOffsets = 12;
/** Offset from an HTTP "Date" header, exact to a second; used until a message gives an exact one. */
let roughOffset = 0;

/** Times from a question to the server until its answer, in milliseconds, oldest first. */
const roundTrips: number[] = [];
const maxRoundTrips = 7;

let pausedAt: number | null = null;

const medianOf = (values: readonly number[]): number => {
  const sorted = [...values].sort((a, b) => a - b);
  const middle = Math.floor(sorted.length / 2);
  return sorted.length % 2 === 1 ? sorted[middle]! : Math.round((sorted[middle - 1]! + sorted[middle]!) / 2);
};

export function recordRoundTrip(milliseconds: number) {
  roundTrips.push(milliseconds);
  if (roundTrips.length > maxRoundTrips) roundTrips.shift();
}

/** How long a message needs to the server or back, in milliseconds; 0 while it is unknown. */
export const getTravelMs = () => (roundTrips.length === 0 ? 0 : Math.round(medianOf(roundTrips) / 2));

/** Adds a measurement. Every match message carries the server's time; it was sent at `localTime`. */
export function recordServerTime(serverTime: number | undefined, localTime = Date.now() - getTravelMs()) {
  if (serverTime === undefined || !Number.isFinite(serverTime) || serverTime <= 0) return;
  offsets.push(serverTime - localTime);
  if (offsets.length > maxOffsets) offsets.shift();
}

/** Median in milliseconds, so that single delayed messages have no effect. */
export const getServerClockOffset = () => (offsets.length === 0 ? roughOffset : medianOf(offsets));

/** Milliseconds since the epoch on the server's clock, as device clocks can be wrong by hours or days. */
export const getServerNow = () => Date.now() + getServerClockOffset();

/** Not affected by changes of the device's clock, but stops while the device sleeps. */
const getUptime = () => performance.now();

/** The "Date" header has whole seconds and can be a second late. */
const headerPrecisionMs = 2000;

/**
 * Call it before a request and pass the response's "Date" header to the returned function. If the estimated server time
 * lies outside the duration of the request, all earlier measurements are dropped.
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

/** Calls `onJump` when the device's clock was changed or the device slept. Returns a function that stops it. */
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

/** `time`: the confirmed state's `devPausedAt`, null while the match runs. */
export function holdGameClock(time: number | null) {
  pausedAt = time;
}

/** Time for boards and their animations: stands still while developers have paused the match. */
export const getGameNow = (clock: () => number = getServerNow) => pausedAt ?? clock();
