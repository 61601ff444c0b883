// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, it, vi } from 'vitest';
import type { LudoState } from '#rules/ludo/ludo.ts';
import { useLudoWalk } from './useLudoWalk.ts';

const heard: string[] = [];
// Vitest hoists this call above the imports, so the hook receives the stub. The list is touched
// only when a sound plays, by which time it is initialised.
vi.mock('./sounds.ts', () => ({
  playLudoSound: (sound: string, step: number) =>
    heard.push(sound === 'step' ? `step ${'ab'[step % 2]}` : sound),
}));

const player = (id: string, colorIndex: number, progress: number) => ({
  id,
  userId: '',
  avatarUrl: null,
  colorIndex,
  tokens: [{ index: 0, progress }],
});

const before: LudoState = {
  game: 'ludo',
  status: 'playing',
  phase: 'moving',
  players: [player('sara', 0, 5), player('reza', 2, 30)],
  diceValue: 5,
  lastRoll: null,
  rollSequence: 1,
  lastMove: null,
  currentTurnUserId: 'sara',
  turnStartedAt: null,
  turnDurationSeconds: 20,
  matchWinnerUserId: null,
};
const after: LudoState = {
  ...before,
  players: [player('sara', 0, 10), player('reza', 2, -1)],
  lastMove: {
    at: 'now',
    userId: 'sara',
    tokenIndex: 0,
    from: 5,
    to: 10,
    captured: [{ userId: 'reza', tokenIndex: 0 }],
  },
};

function Board({ state }: { state: LudoState }) {
  useLudoWalk(state, 0);
  return null;
}

afterEach(() => {
  // Runs after a failed test too, so fake timers do not leak.
  vi.useRealTimers();
});

it('alternates the two sounds of the hops, also around a capture', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Board state={before} />));
  // The first render only fixes the key of the move at mount and plays nothing. This one brings a
  // new lastMove, which starts the walk.
  await act(async () => root.render(<Board state={after} />));
  await act(async () => vi.advanceTimersByTime(2000));
  // The capture falls between hops 3 and 4 but does not count as a hop. The last hop has step 520
  // / 130 = 4, an even number, hence 'a'; counting played sounds would give 'b'.
  expect(heard).toEqual(['step a', 'step b', 'step a', 'step b', 'capture', 'step a']);
  await act(async () => root.unmount());
});
