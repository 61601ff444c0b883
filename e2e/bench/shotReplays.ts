// Plays 200 shots of football and of billiards between bots and shows each on two phones, without drawing: the shooter's
// phone replays it before the server answers. Prints how many end elsewhere than on the server.
// npx tsx e2e/bench/shotReplays.ts

import { mock } from 'node:test';
import {
  advanceBilliardsReplay,
  createBilliardsReplay,
  isReplayDone,
} from '#features/game/billiards/replay.ts';
import { ShotPlayback } from '#features/game/football/shots/playback.ts';
import type { BilliardsState } from '#rules/billiards/billiards.ts';
import type { FootballShotInput, FootballState } from '#rules/football/football.ts';
import { createRandom } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import { billiards } from '#server/games/billiards/billiards.ts';
import { football, type State } from '#server/games/football/football.ts';
import { beginMatch } from '#server/games/selfPlay.ts';

interface Point {
  x: number;
  y: number;
}

const shots = 200;
/**
 * Both games draw from this one generator, for the bots' moves as well as for the frame lengths,
 * so an added or removed draw changes the shots that come after it.
 */
const random = createRandom(5);

/** What arrives on a phone. */
const send = <Message>(message: Message): Message => JSON.parse(JSON.stringify(message));

/**
 * Compares exactly, without a tolerance, and in order: the same points in another order count as
 * different. The lengths are compared first because `every` looks no further than the shown
 * points.
 */
const isSame = (shown: readonly Point[], sent: readonly Point[]) =>
  shown.length === sent.length &&
  shown.every(({ x, y }, index) => x === sent[index]?.x && y === sent[index]?.y);

const nothing = () => {};
const unheard = { onStrike: nothing, onSound: nothing, onPocket: nothing };

/**
 * Called through `map`, which also passes an index that is ignored here. The callbacks do nothing,
 * so a phone keeps its positions and draws no picture.
 */
function openPhone(viewerId: UserId) {
  const playback = new ShotPlayback({
    begin: nothing,
    step: nothing,
    spin: nothing,
    burst: nothing,
    end: nothing,
    whistle: nothing,
    celebrate: nothing,
    settle: nothing,
    changed: nothing,
  });
  playback.viewerId = viewerId;
  return playback;
}

const pointsOf = ({ ball, discs }: Pick<FootballState, 'ball' | 'discs'>) => [ball, ...discs];

/** Frames of different length until the shot has ended; returns where everything stops. */
function watch(playback: ShotPlayback): Point[] {
  // Frames last from 8 to 28 ms; a draw of 0.5 gives 18 ms. The uneven lengths show whether a
  // shot's end depends on where the frames fall.
  while (playback.isMoving) playback.advance(0.008 + 0.02 * random());
  return pointsOf(playback.bodies);
}

/**
 * Runs 150 rounds of 20 ms, 3 s in all. The mocked timers and the frames move on together, so what
 * waits for a timeout and what waits for a frame both get their time.
 */
function settle(playbacks: ShotPlayback[]) {
  for (let time = 0; time < 3000; time += 20) {
    mock.timers.tick(20);
    for (const playback of playbacks) playback.advance(0.02);
  }
}

function playFootballShots() {
  // Has to come before the phones are made and used, so that their timeouts wait for `tick` and
  // not for the real clock.
  mock.timers.enable({ apis: ['setTimeout'] });
  const phones = ['ann', 'bob'].map(openPhone);
  const wrong = { replays: 0, positions: 0 };
  const counts = { goals: 0, fouls: 0 };
  let state: State = beginMatch(football, 2, random);
  let played = 0;
  while (played < shots) {
    if (football.ending(state)) state = beginMatch(football, 2, random);
    const userId = ['ann', 'bob'].find((id) => football.botTurn(state, id) !== null) ?? '';
    const action = football.botMove(state, userId, 'medium', random);
    if (!action) throw new Error('No shot');
    // The shot is applied at the moment its turn starts, whatever the real clock says.
    const now = Date.parse(state.turnStartedAt ?? '');
    const isShot = state.phase === 'playing';
    const shooter = phones.find(({ viewerId }) => viewerId === userId);
    // The shooter's phone starts before the server has applied the shot; the rival's phone learns
    // of it from the push below.
    if (isShot) shooter?.shoot(action.payload as FootballShotInput);
    state = football.apply(state, userId, send(action), { now, random });
    for (const phone of phones)
      phone.push(send(football.view?.(state, phone.viewerId ?? '') as FootballState));
    // Taken before `settle`, which gives the phones time to move on from where the replay stopped.
    const ends = phones.map(watch);
    settle(phones);
    // Turns outside the playing phase are shown on the phones too but are not counted as shots.
    if (!isShot) continue;
    played += 1;
    const { lastShot, status } = state;
    if (lastShot?.scoredSide) counts.goals += 1;
    if (lastShot?.foul) counts.fouls += 1;
    // After a goal or a foul in a match that goes on, the server's state already holds the new
    // layout, so the end of the replay can't be compared with it. The positions after settling
    // still are.
    const isLaidAnew = status === 'playing' && (lastShot?.scoredSide || lastShot?.foul);
    if (!isLaidAnew && !ends.every((end) => isSame(end, pointsOf(state)))) wrong.replays += 1;
    // A phone that is still busy after the 3 s counts as wrong, even if its points are right.
    if (!phones.every(({ bodies, isBusy }) => !isBusy && isSame(pointsOf(bodies), pointsOf(state)))) {
      wrong.positions += 1;
    }
  }
  mock.timers.reset();
  console.log('football:', { shots, ...counts, wrong });
}

function watchBilliards(state: BilliardsState): Point[] {
  const replay = createBilliardsReplay(state);
  if (!replay) throw new Error('No replay');
  const turnStart = Date.parse(state.turnStartedAt ?? '');
  // Steps of up to 30 ms; a draw of 0.5 gives 15 ms. The loop stops short of the turn's start, and
  // the call after it lands exactly on that time, where the replay has to be done.
  for (let now = replay.startsAt; now < turnStart; now += Math.ceil(30 * random())) {
    advanceBilliardsReplay(replay, now, 0, unheard);
  }
  advanceBilliardsReplay(replay, turnStart, 0, unheard);
  if (!isReplayDone(replay)) throw new Error('The replay is longer than the wait');
  return replay.sim.balls;
}

function playBilliardsShots() {
  const counts = { pocketed: 0, pocketedCueBalls: 0 };
  let wrong = 0;
  let state = beginMatch(billiards, 2, random);
  for (let played = 0; played < shots; played += 1) {
    if (billiards.ending(state)) state = beginMatch(billiards, 2, random);
    const userId = state.currentTurnUserId ?? '';
    const action = billiards.botMove(state, userId, 'medium', random);
    if (!action) throw new Error('No shot');
    const before = state.balls.length;
    state = billiards.apply(state, userId, send(action), {
      now: Date.parse(state.turnStartedAt ?? ''),
      random,
    });
    counts.pocketed += before - state.balls.length;
    // The two viewings draw different frame lengths from the shared generator, yet have to end
    // alike.
    const ends = [watchBilliards(send(state)), watchBilliards(send(state))];
    // A replay that ends with fewer balls than the state means that the cue ball was pocketed and
    // put back, for example 13 shown against 14 in the state. It is then left out of the
    // comparison, which relies on its being first in `state.balls`. `pocketed` doesn't count it
    // either, as it is back in the state by then.
    const isCueBallBack = ends.some((balls) => balls.length < state.balls.length);
    if (isCueBallBack) counts.pocketedCueBalls += 1;
    const balls = isCueBallBack ? state.balls.slice(1) : state.balls;
    if (!ends.every((end) => isSame(end, balls))) wrong += 1;
  }
  console.log('billiards:', { shots, ...counts, wrong });
}

playFootballShots();
playBilliardsShots();
