import type { UserId } from '#rules/records/ids.ts';
import type { PresenceDayPage, PresenceInterval, PresencePeaksReport } from '#rules/records/staffPeople.ts';
import { tehranOffsetMs } from '../players/persianDate.ts';
import { Refusal } from '../refusal.ts';
import type { VisitDay } from '../store/presence.ts';
import type { Store } from '../store.ts';

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;
const keptDays = 30;
const pageLength = 50;
const deletedAtOnce = 100;

/** "YYYY-MM-DD" in Tehran. */
const dayOf = (time: number) => new Date(time + tehranOffsetMs).toISOString().slice(0, 10);
const startOfDay = (day: string) => Date.parse(`${day}T00:00:00Z`) - tehranOffsetMs;
const startOfHistory = (now: number) => startOfDay(dayOf(now)) - (keptDays - 1) * dayMs;
const hourOf = (time: number) => Math.floor((time + tehranOffsetMs) / hourMs);

const isGoingOn = ({ times }: VisitDay) => times.length % 2 === 1;

/** A clock that was set back must not end a visit before its beginning. */
const withTime = (day: VisitDay, time: number): VisitDay => ({
  ...day,
  times: [...day.times, Math.max(time, day.times.at(-1) ?? time)],
});

export function beginVisit({ visitDays }: Store, userId: UserId, time: number) {
  if (visitDays.find('user', userId).some(isGoingOn)) return;
  const id = `${userId}:${dayOf(time)}`;
  visitDays.put(withTime(visitDays.get(id) ?? { id, userId, times: [] }, time));
}

export function endVisit({ visitDays }: Store, userId: UserId, time: number) {
  const day = visitDays.find('user', userId).find(isGoingOn);
  if (day) visitDays.put(withTime(day, time));
}

/** The oldest records are first. A day of many users is deleted over a few minutes, or matches would stand still. */
function forget({ onlineHours, visitDays }: Store, before: number) {
  let left = deletedAtOnce;
  for (const day of visitDays.all()) {
    if (left === 0 || (day.times.at(-1) ?? 0) >= before) break;
    if (isGoingOn(day)) continue;
    visitDays.delete(day.id);
    left -= 1;
  }
  for (const { id } of onlineHours.all()) {
    if (Number(id) >= hourOf(before)) break;
    onlineHours.delete(id);
  }
}

/** Call it regularly, and whenever somebody comes. */
export function recordOnline(store: Store, online: number, now: number) {
  const id = String(hourOf(now));
  const hour = store.onlineHours.get(id);
  store.change(() => {
    store.onlineHours.put({ id, peak: Math.max(hour?.peak ?? 0, online), lastAt: now });
    forget(store, startOfHistory(now));
  });
}

/** After a crash: ends the visits that were going on when the server last recorded something. */
export function endLostVisits(store: Store) {
  const lost = [...store.visitDays.all()].filter(isGoingOn);
  if (lost.length === 0) return;
  const lastAt = Math.max(0, ...[...store.onlineHours.all()].map((hour) => hour.lastAt));
  store.change(() => {
    for (const day of lost) store.visitDays.put(withTime(day, lastAt));
  });
}

interface Visit {
  start: number;
  /** Null while it is going on. */
  end: number | null;
}

/** Oldest first. */
function visitsOf({ visitDays }: Store, userId: UserId): Visit[] {
  return visitDays
    .find('user', userId)
    .flatMap(({ times }) =>
      times.flatMap((start, index) => (index % 2 === 0 ? { start, end: times[index + 1] ?? null } : [])),
    );
}

/** Days of the last 30 on which the user was connected, newest first. */
export function listVisitDays(store: Store, userId: UserId, now: number): string[] {
  const days = new Set<string>();
  for (const { end, start } of visitsOf(store, userId)) {
    const last = dayOf(Math.max(start, (end ?? now) - 1));
    for (let time = Math.max(start, startOfHistory(now)); dayOf(time) <= last; time += dayMs)
      days.add(dayOf(time));
  }
  return [...days].sort().reverse();
}

/** The part of the visit that lies in the day beginning at `dayStart`. */
function clip({ end, start }: Visit, dayStart: number, now: number): PresenceInterval[] {
  const dayEnd = dayStart + dayMs;
  const isAfter = start >= dayEnd;
  const isBefore = start < dayStart && (end ?? now) <= dayStart;
  if (isAfter || isBefore) return [];
  const endsAtMidnight = (end ?? now) >= dayEnd;
  const endedAt = endsAtMidnight ? dayEnd : end;
  return [
    {
      startedAt: new Date(Math.max(start, dayStart)).toISOString(),
      endedAt: endedAt === null ? null : new Date(endedAt).toISOString(),
      endsAtMidnight,
    },
  ];
}

/** `before`: the number of older visits on that day, which later ones do not change. */
export function readVisitDay(
  store: Store,
  userId: UserId,
  day: string,
  before: string | undefined,
  now: number,
): PresenceDayPage {
  const dayStart = /^\d{4}-\d{2}-\d{2}$/.test(day) ? startOfDay(day) : Number.NaN;
  if (Number.isNaN(dayStart)) throw new Refusal('Date/time is invalid');
  if (before !== undefined && !/^\d{1,9}$/.test(before)) throw new Refusal('Invalid before cursor');
  const intervals = visitsOf(store, userId).flatMap((visit) => clip(visit, dayStart, now));
  const end = before === undefined ? intervals.length : Number(before);
  const first = Math.max(0, end - pageLength);
  return {
    intervals: intervals.slice(first, end).reverse(),
    nextBefore: first > 0 ? String(first) : null,
  };
}

/** The days since the first recorded hour, 30 at most, newest first. */
export function readPeaks({ onlineHours }: Store, now: number): PresencePeaksReport {
  const oldest = onlineHours.all().next().value;
  const days: PresencePeaksReport['days'] = [];
  const first = Math.max(startOfHistory(now), oldest ? Number(oldest.id) * hourMs - tehranOffsetMs : now);
  for (let start = startOfDay(dayOf(now)); oldest && start + dayMs > first; start -= dayMs) {
    const hourlyPeaks = Array.from(
      { length: 24 },
      (_, hour) => onlineHours.get(String(hourOf(start) + hour))?.peak ?? null,
    );
    days.push({ day: dayOf(start), hourlyPeaks });
  }
  return { days, measuredAt: new Date(now).toISOString() };
}
