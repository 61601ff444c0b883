/*
 * Checks the order and the size of the groups with reports that differ only in user and time.
 */
import { expect, test } from 'vitest';
import type { ReportRecord } from '#rules/records/staffPeople.ts';
import { groupReportsByUser } from './groupReports.ts';

const report = (reportedId: string, createdAt: string): ReportRecord => ({
  id: `${reportedId} ${createdAt}`,
  reportedId,
  reportedUserId: '100000000002',
  reportedUserName: null,
  reportedAvatarUrl: null,
  reporterUserId: '100000000003',
  reporterName: null,
  reporterAvatarUrl: null,
  reason: null,
  createdAt,
});

/**
 * A day apart, so the time alone separates them.
 */
const [early, late] = ['2026-01-01T08:00:00.000Z', '2026-01-02T08:00:00.000Z'];

test('the latest report decides, then the number of reports, then who was first', () => {
  // `twice` has an early report first but counts by its late one. `once` and `once too` tie and
  // keep their order, and the unreadable time sorts last.
  const rows = [
    report('undated', 'no time'),
    report('once', late),
    report('early', early),
    report('twice', early),
    report('twice', late),
    report('once too', late),
  ];
  expect(groupReportsByUser(rows).map(({ reportedId, reports }) => [reportedId, reports.length])).toEqual([
    ['twice', 2],
    ['once', 1],
    ['once too', 1],
    ['early', 1],
    ['undated', 1],
  ]);
});
