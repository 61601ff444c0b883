/*
 * Plays matches stored before there were migrations on to an ending, to show that the game modules
 * can still take up states in an old form. Setup puts the records into an unmigrated database,
 * migrates it and opens one store, from which each case takes its match by id. No player acts in
 * the loop: time alone moves a match on.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { openStore, type Store } from '../store.ts';
import { openDatabase } from './database.ts';
import { migrate } from './migrate.ts';
import type { OldRecord } from './migrations.ts';

/**
 * A running match of each turn-based game, stored before there were migrations. They stay as they are: migrations have to
 * bring them up to date.
 */
const earlierMatches: (OldRecord & { slug: string })[] = readFileSync(
  new URL('earlierMatches.jsonl', import.meta.url),
  'utf8',
)
  .trim()
  .split('\n')
  .map((line) => JSON.parse(line));

/** Far more than any match of players who let every turn run out. */
const mostSteps = 10_000;

let folder: string;
let store: Store;
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'nuvaro-matches-'));
  const path = join(folder, 'matches.sqlite');
  // An empty list of steps leaves the file at version 0, so `migrate` below applies the whole list
  // to it.
  const database = openDatabase(path, []);
  const matches = database.collection<OldRecord>('matches', {});
  for (const match of earlierMatches) matches.put(match);
  database.close();
  migrate(path);
  store = openStore(path);
});
afterAll(() => {
  store.close();
  rmSync(folder, { recursive: true });
});

const cases = earlierMatches.map(({ id, slug }) => [slug, id] as const);

test.each(cases)('%s: a match of an earlier version can be played to its end', (slug, id) => {
  const match = store.matches.get(id);
  if (!match) throw new Error('The match is gone.');
  const random = createRandom(1);
  const { begin, dueAt, ending, leave, onDue, onTimeLimit, postpone, view } = gameModuleOrRefuse(slug);
  const resumed = postpone(match.state, 60_000, 60_000);
  let state = match.gate ? begin(resumed, 0) : resumed;
  for (const { userUuid } of match.players) leave(state, userUuid, { now: 0, random });
  for (let step = 0; step < mostSteps && !ending(state); step += 1) {
    for (const { userUuid } of match.players) view?.(state, userUuid);
    // The clock jumps to the due time that the state names, so nothing waits in real time. A state
    // without one can only go on by its time limit.
    const now = dueAt(state);
    state = now === null ? onTimeLimit(state, { now: 0, random }) : onDue(state, { now, random });
  }
  // Also fails for a match that used up `mostSteps` without an ending.
  expect(ending(state)).not.toBeNull();
});
