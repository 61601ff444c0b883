/*
 * Checks the Persian calendar functions against known dates: conversion to Gregorian days, the
 * change of day in Tehran, ages and the reading of typed birth dates. The current time is passed
 * in throughout, so the results do not depend on the day of the run.
 */
import { describe, expect, test } from 'vitest';
import {
  ageOn,
  findPersianDay,
  parsePersianDate,
  persianDateInTehran,
  readBirthDate,
} from './persianDate.ts';

describe('the Gregorian day of a Persian date', () => {
  // The rows cover years that begin on 20 and on 21 March, a leap day, the step from the 31-day
  // months to the 30-day ones, dashes and Persian digits.
  test.each([
    ['1403/01/01', '2024-03-20'],
    ['1404/01/01', '2025-03-21'],
    ['1399/12/30', '2021-03-20'],
    ['1380/06/31', '2001-09-22'],
    ['1380/07/01', '2001-09-23'],
    ['1357-11-22', '1979-02-11'],
    ['۱۴۰۳/۱۲/۳۰', '2025-03-20'],
  ])('%s is %s', (text, gregorian) => {
    const date = parsePersianDate(text);
    const day = date && findPersianDay(date);
    expect(day === null ? null : new Date(day).toISOString().slice(0, 10)).toBe(gregorian);
  });

  // 1402 is not a leap year and the seventh month has 30 days, so these two pass the range check
  // and fail only in the search for a matching day.
  test.each(['1402/12/30', '1403/07/31', '1403/13/01', '1403/00/10', '1403/01/00'])(
    '%s does not exist',
    (text) => {
      const date = parsePersianDate(text);
      expect(date && findPersianDay(date)).toBeNull();
    },
  );
});

test('the day changes at midnight in Tehran', () => {
  // 20:30 UTC plus 3:30 is midnight in Tehran.
  expect(persianDateInTehran(Date.parse('2025-03-20T20:29:59Z'))).toEqual({ year: 1403, month: 12, day: 30 });
  expect(persianDateInTehran(Date.parse('2025-03-20T20:30:00Z'))).toEqual({ year: 1404, month: 1, day: 1 });
});

test('a year older on the birthday, not before', () => {
  expect(ageOn('1380/07/15', Date.parse('2025-10-06T12:00Z'))).toBe(23);
  // 7 October 2025 is 1404/07/15, the birthday itself.
  expect(ageOn('1380/07/15', Date.parse('2025-10-07T12:00Z'))).toBe(24);
  expect(ageOn(null, 0)).toBeNull();
});

test.each([
  ['1380/1/5', '1380/01/05'],
  ['۱۳۸۰-۰۱-۰۵', '1380/01/05'],
  ['', 'Birth date must be in YYYY/MM/DD format'],
  ['80/1/5', 'Birth date must be in YYYY/MM/DD format'],
  ['1380/13/05', 'Birth date is invalid'],
  ['1420/01/01', 'Age is invalid'],
  ['1200/01/01', 'Age is invalid'],
  ['1'.repeat(40), 'Birth date is too long'],
])('the birth date %j gives %s', (typed, outcome) => {
  const read = () => readBirthDate(typed, Date.parse('2025-10-06T12:00Z'));
  // An outcome that starts with a digit is the stored date; the others are messages of a refusal.
  if (/^\d/.test(outcome)) expect(read()).toBe(outcome);
  else expect(read).toThrow(outcome);
});
