/*
 * Sets, lifts and checks the two restrictions of an account: a timeout and a chat ban. Each is
 * stored as an end time and a reason on the account, and it is in force while that end lies in the
 * future, so an expired one needs no clean-up. `restrict` and `lift` both write through `change`,
 * while the other functions only compare the stored end with the current time.
 */
import type { RestrictionRequest, RestrictionScope, RestrictionStatus } from '#rules/records/staffPeople.ts';
import { chatBanMessage } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import { findPersianDay, parsePersianDate, tehranOffsetMs } from './persianDate.ts';
import { plainDigits } from './phone.ts';

/** Staff type a Persian date and a time in Tehran. */
function readMoment({ untilDate, untilTime }: RestrictionRequest): number {
  const time = /^(\d{1,2}):(\d{2})$/.exec(plainDigits(untilTime).trim());
  if (!time) throw new Refusal('Time must be in HH:mm format');
  const [hours, minutes] = [Number(time[1]), Number(time[2])];
  if (hours > 23 || minutes > 59) throw new Refusal('Time is invalid');
  const date = parsePersianDate(untilDate);
  const day = date && findPersianDay(date);
  // Null stands for text that is no date as well as for a day that does not exist. The comparison
  // is with null because 0 is a valid day, 1 January 1970.
  if (day === null) throw new Refusal('Date/time is invalid');
  // The day is midnight UTC, so Tehran's offset is taken off. 1404/01/01 at 00:30 becomes 21 March
  // 2025 00:30 minus 3:30, which is 20 March 21:00 UTC.
  return day + (hours * 60 + minutes) * 60_000 - tehranOffsetMs;
}

/**
 * The account fields for the end and the reason of each scope. `as const` keeps the exact names,
 * so that they can index a `User`.
 */
const fieldsOf = {
  timeout: ['timeoutUntil', 'timeoutReason'],
  'chat-ban': ['chatBanUntil', 'chatBanReason'],
} as const;

/** An account in a timeout may read, but not take part. */
export function timeoutRefusal({ timeoutReason, timeoutUntil }: Readonly<User>, now: number): Refusal | null {
  // The end itself no longer counts: at exactly `timeoutUntil` the account is free again.
  if (!timeoutUntil || Date.parse(timeoutUntil) <= now) return null;
  return new Refusal('Forbidden', 403, { timeoutUntil, timeoutReason: timeoutReason ?? undefined });
}

export function refuseDuringTimeout(user: Readonly<User>, now: number) {
  const refusal = timeoutRefusal(user, now);
  if (refusal) throw refusal;
}

/** A banned user may neither write nor talk in rooms. */
export function chatBanRefusal({ chatBanUntil }: Readonly<User>, now: number): Refusal | null {
  return chatBanUntil && Date.parse(chatBanUntil) > now ? new Refusal(chatBanMessage, 403) : null;
}

export function refuseDuringChatBan(user: Readonly<User>, now: number) {
  const refusal = chatBanRefusal(user, now);
  if (refusal) throw refusal;
}

export function restrictionStatus(
  user: Readonly<User>,
  scope: RestrictionScope,
  now: number,
): RestrictionStatus {
  const [until, reason] = fieldsOf[scope];
  const end = user[until];
  const active = end !== null && Date.parse(end) > now;
  // Both scopes answer in the timeout fields, so a chat ban's end is in `timeoutUntil` too. An
  // expired restriction shows neither its end nor its reason.
  return { active, timeoutUntil: active ? end : null, timeoutReason: active ? user[reason] : null };
}

function change(
  context: ServerContext,
  user: Readonly<User>,
  scope: RestrictionScope,
  end: string | null,
  text?: string,
) {
  // Holds for lifting as well as for restricting.
  if (user.role === 'admin') throw new Refusal('Forbidden', 403);
  const [until, reason] = fieldsOf[scope];
  // End and reason are written together. `lift` passes no text, so the old reason goes with the
  // old end.
  context.store.users.put({ ...user, [until]: end, [reason]: text?.trim() || null });
  if (scope !== 'chat-ban') return;
  // A new ban takes the user out of voice at once; lifting one has null as its end and skips this.
  // The client is told in both cases.
  if (end) context.voice.leave(user.id);
  context.tellUser(user.id, socketEvents.roomChatBanChanged, { chatBanUntil: end });
}

export function restrict(
  context: ServerContext,
  user: Readonly<User>,
  scope: RestrictionScope,
  wish: RestrictionRequest,
) {
  const end = readMoment(wish);
  // An end at the present moment is refused too, since it would never be in force.
  if (end <= context.now()) throw new Refusal('Date/time is invalid');
  const timeoutUntil = new Date(end).toISOString();
  change(context, user, scope, timeoutUntil, wish.reason);
  return { timeoutUntil };
}

export function lift(context: ServerContext, user: Readonly<User>, scope: RestrictionScope) {
  change(context, user, scope, null);
}
