/*
 * Defines the bot list filter and applies it to records, giving a filtered and sorted list plus
 * the number of active filters. Yes-or-no questions live in one table of predicates, and its keys
 * drive both the counting and the filtering. Age limits stay text until filtering, where unusable
 * text means no limit.
 */
import type { BotRecord } from '#rules/records/staffPeople.ts';
import { newestFirst } from '../lists/newestFirst.ts';
import { matchesTriState, type TriState } from '../lists/triState.ts';

export interface BotListFilter {
  gender: 'any' | 'male' | 'female';
  /** As typed; blank means no limit. */
  ageMin: string;
  ageMax: string;
  hasBio: TriState;
  hasCustomName: TriState;
  hasProvince: TriState;
  hasCity: TriState;
  hasAvatar: TriState;
  sortBy: 'createdAt' | 'friendRequests' | 'xp';
}

export const botListFiltersKey = 'nuvaro:admin-bot-list-filters';

export const defaultBotListFilter: BotListFilter = {
  gender: 'any',
  ageMin: '',
  ageMax: '',
  hasBio: 'any',
  hasCustomName: 'any',
  hasProvince: 'any',
  hasCity: 'any',
  hasAvatar: 'any',
  sortBy: 'createdAt',
};

/**
 * Null, undefined and whitespace alone all count as no text.
 */
const hasText = (text: string | null | undefined) => Boolean(text?.trim());

/** No name, or one that the server gave: "ربات 1234". */
export const isDefaultBotName = (name: string | null | undefined) =>
  !hasText(name) || /^ربات\s*[0-9]+$/.test(name?.trim() ?? '');

/**
 * Takes the larger count, not the sum: 3 received and 5 sent score 5. Missing or non-numeric
 * counts become 0, so the sort never compares NaN.
 */
export const friendRequestScore = (bot: BotRecord) =>
  Math.max(Number(bot.pendingReceivedFriendRequestCount) || 0, Number(bot.sentFriendRequestCount) || 0);

/** What the fields answered with yes or no ask about a bot. */
const traits = {
  hasBio: (bot) => hasText(bot.bio),
  hasCustomName: (bot) => !isDefaultBotName(bot.fullName),
  hasProvince: (bot) => hasText(bot.province),
  hasCity: (bot) => hasText(bot.city),
  hasAvatar: (bot) => hasText(bot.avatarUrl),
} satisfies Partial<Record<keyof BotListFilter, (bot: BotRecord) => boolean>>;

const traitKeys = Object.keys(traits) as (keyof typeof traits)[];

/**
 * Both age fields together count once, and a sort order other than the default counts too. Gender
 * plus both age limits therefore gives 2.
 */
export const countBotListFilter = (filter: BotListFilter) =>
  [
    filter.gender !== 'any',
    hasText(filter.ageMin) || hasText(filter.ageMax),
    ...traitKeys.map((key) => filter[key] !== 'any'),
    filter.sortBy !== 'createdAt',
  ].filter(Boolean).length;

/**
 * Blank text needs its own path because Number(' ') is 0, which would act as a real limit.
 */
function readBound(text: string): number | null {
  const bound = hasText(text) ? Number(text) : Number.NaN;
  return Number.isFinite(bound) ? bound : null;
}

const sortKeys = { friendRequests: friendRequestScore, xp: (bot: BotRecord) => Number(bot.xp) || 0 };

/** A new list. */
export function filterAndSortBots(bots: readonly BotRecord[], filter: BotListFilter): BotRecord[] {
  const [least, most] = [readBound(filter.ageMin), readBound(filter.ageMax)];
  const hasAge = ({ age }: BotRecord) => {
    if (least === null && most === null) return true;
    // Once either limit is set, a bot with a null age is left out. An absent limit is replaced by
    // the bot's own age, which makes that comparison true.
    return age !== null && age >= (least ?? age) && age <= (most ?? age);
  };
  const kept = bots.filter(
    (bot) =>
      (filter.gender === 'any' || bot.gender === filter.gender) &&
      hasAge(bot) &&
      traitKeys.every((key) => matchesTriState(traits[key](bot), filter[key])),
  );
  // Sorting by date first settles ties: the later sort is stable, so bots with equal scores stay
  // newest first. It works on the list derived from kept, not on the caller's array.
  const sorted = newestFirst(kept, (bot) => bot.createdAt);
  if (filter.sortBy === 'createdAt') return sorted;
  const keyOf = sortKeys[filter.sortBy];
  return sorted.sort((one, other) => keyOf(other) - keyOf(one));
}
