/*
 * Checks against an in-memory store that the result list is capped, while the points still count
 * every result of the latest Persian month.
 */
import { expect, test } from 'vitest';
import { openStore } from '../store.ts';
import { addResult, persianMonth, readResults } from './results.ts';

test('the latest results stay, and the points of the latest month', () => {
  const store = openStore(':memory:');
  const play = (createdAt: string, score = 10) =>
    addResult(store, { userId: 'sara', gameId: 'chess', score, outcome: 'won', createdAt });
  store.change(() => {
    for (let match = 0; match < 70; match += 1) play('2026-03-20T20:00:00.000Z');
  });
  expect(readResults(store, 'sara')).toHaveLength(50);
  expect(store.monthlyPoints.get('sara')?.points).toBe(700);

  // Midnight in Tehran at the end of the Persian year.
  play('2026-03-20T20:30:00.000Z', 30);
  play('2026-03-21T09:00:00.000Z', -100);
  // A late result of an earlier month leaves the points alone: 30 - 100 = -70, without its 10.
  play('2026-03-01T09:00:00.000Z');
  const month = persianMonth(Date.parse('2026-04-01'));
  expect(store.monthlyPoints.get('sara')).toEqual({ id: 'sara', month, points: -70 });
  store.close();
});
