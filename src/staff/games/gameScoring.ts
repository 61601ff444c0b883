/*
 * Describes in Persian how a game awards and takes points, as label and value rows for the
 * settings dialog. The catalogue entry is looked up by slug; games with placement points get one
 * row per player count, and others get rows for base, rounds and win. Rows on cancelling, leaving
 * and the VIP subscription follow in both cases. The numbers come from the catalogue and the match
 * point rules, so the text follows them.
 */
import { getGameDefinition } from '#rules/catalogue.ts';
import type { GameDefinition } from '#rules/gameDefinition.ts';
import {
  gameLeavePenalty,
  leavePenaltyXp,
  placementPointsTable,
  usesPlacementPoints,
} from '#rules/matchPoints.ts';

/**
 * The dialog uses the label as the React key and the tests search by it, so labels must be unique
 * within one game.
 */
export interface GameScoringRow {
  label: string;
  value: string;
}

/**
 * Examples rather than a full list; describePlaces drops the counts that a game does not allow.
 */
const shownPlayerCounts = [2, 4, 6];
/**
 * Indexed by place from zero; later places fall back to their number.
 */
const placeNames = ['برنده', 'نفر دوم', 'نفر سوم', 'نفر چهارم', 'نفر پنجم'];

/** Keeps the sign on the left of its number within Persian text. */
const signed = (sign: '+' | '−', count: number) => `\u200e${sign}${count}`;

/** "برنده 20 · نفر آخر 10" */
export function describeRankPoints(points: readonly number[]): string {
  // The last place is named as such even when it has a name of its own: with two players, place 1
  // is "نفر آخر", not "نفر دوم". The test for place > 0 keeps a lone entry the winner.
  const nameOf = (place: number) =>
    place > 0 && place === points.length - 1 ? 'نفر آخر' : (placeNames[place] ?? `نفر ${place + 1}`);
  return points.map((count, place) => `${nameOf(place)} ${count}`).join(' · ');
}

function describeLeaving({ midMatchLeave, slug }: GameDefinition): string {
  const { points } = gameLeavePenalty(slug);
  const isOver = midMatchLeave === 'finish_match';
  const rest = isOver ? 'مچ برای همه تمام می‌شود' : 'مچ برای بقیه ادامه دارد';
  // The short sentence needs both conditions. When leaving ends the match for everyone, the full
  // sentence is used even with a penalty of 0.
  if (points === 0 && !isOver) return `بدون جریمه امتیاز/XP؛ ${rest}`;
  return `${signed('−', points)} امتیاز این بازی و ${signed('−', leavePenaltyXp)} XP؛ ${rest}`;
}

function describePlaces({ maxPlayers, minPlayers }: GameDefinition): GameScoringRow[] {
  return [
    {
      label: 'پایان مچ',
      value: 'امتیاز بر اساس رتبه و تعداد بازیکن‌های همان مچ (نه فقط برنده و بازنده)',
    },
    ...shownPlayerCounts
      .filter((count) => count >= minPlayers && count <= maxPlayers)
      .map((count) => ({ label: `${count} نفره`, value: describeRankPoints(placementPointsTable(count)) })),
  ];
}

function describeWin({ pointRules, slug }: GameDefinition): GameScoringRow[] {
  // Missing rules get neutral values: a multiplier of 1 changes nothing, and 0 round points hide
  // the round row.
  const { base_points: base, final_win_multiplier: multiplier = 1, round_win_points: round = 0 } = pointRules;
  const hasRounds = slug === 'tic_tac_toe';
  // A multiplier of 1 gets the plain wording. Otherwise the product is worked out as well: a base
  // of 5 with a multiplier of 2 shows 10, rounded to a whole number.
  const winText =
    multiplier === 1
      ? `${base} امتیاز (بدون ضریب اضافه)`
      : `امتیاز محاسبه‌شده × ${multiplier} ≈ ${Math.round(base * multiplier)} امتیاز پایه در صورت برد`;
  return [
    { label: 'پایه (پایان مچ)', value: `${base} امتیاز / XP برای هر بازیکن حاضر در پایان بازی` },
    ...(hasRounds && round > 0
      ? [{ label: 'برد هر راند', value: `${signed('+', round)} امتیاز به ازای هر راند برده‌شده` }]
      : []),
    { label: 'برد نهایی', value: winText },
    {
      label: 'مساوی / باخت',
      value: `${base} امتیاز پایه (بدون ضریب برد)${hasRounds ? ' + پاداش‌های جزئی بالا' : ''}`,
    },
  ];
}

/** How a game is scored, as its catalogue entry says. */
export function describeGameScoring(slug: string): GameScoringRow[] {
  // An unknown slug yields a single explaining row, so callers always have something to show.
  const game = getGameDefinition(slug);
  if (!game) {
    return [{ label: 'معماری امتیاز', value: 'برای این بازی مانیفست امتیاز تعریف نشده است.' }];
  }
  return [
    ...(usesPlacementPoints(slug) ? describePlaces(game) : describeWin(game)),
    {
      label: 'کنسل بازی',
      value: '۰ امتیاز — کنسل ادمین یا توافق همه بازیکن‌ها هیچ امتیاز/XP کم یا زیاد نمی‌کند',
    },
    { label: 'خروج وسط بازی', value: describeLeaving(game) },
    { label: 'اشتراک VIP', value: 'دارندگان اشتراک فعال، امتیاز پایان مچ را ۲ برابر می‌گیرند' },
  ];
}
