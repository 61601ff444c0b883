/*
 * Runs whole matches without a network or real clock and checks rallies, scoring, movement and
 * endings. Time is a number that advances by one tick per loop, and random numbers come from a
 * seed, so the same seed is meant to give the same match. Most tests open a court, then either
 * play on with a steering function or set the ball, points or players directly and look at the
 * outcome.
 */
import { expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import type { BotInput } from '../../realtime/game.ts';
import type { SeatedPlayer } from '../module.ts';
import type { Court } from './court.ts';
import { volleyball } from './volleyball.ts';

const tickMs = 25;
const introMs = 3000;
/**
 * The intro is part of the clock, so a match runs until 123,000 ms.
 */
const matchMs = introMs + 120_000;

const seated = (count: number) =>
  Array.from(
    { length: count },
    (_, seatIndex): SeatedPlayer => ({
      id: `player-${seatIndex}`,
      userId: `${seatIndex}`,
      avatarUrl: null,
      seatIndex,
      items: {},
      skinItemId: null,
    }),
  );

function open(playerCount: number, seed = 1) {
  const random = createRandom(seed);
  // The seats are handed over in reverse, so the expected order of the ids cannot simply be the
  // order of arrival.
  const setup = { players: seated(playerCount).reverse(), ownerId: 'player-0', settings: {}, random };
  const start = { state: volleyball.create(setup), settings: {}, now: 0, startsAt: introMs, random };
  return { state: start.state, court: volleyball.begin(start) };
}

/** Plays on until `isDone`; `steer` gives each player's input by his position. */
function play(court: Court, steer: (place: number) => BotInput | null, isDone: () => boolean, fromMs = 0) {
  // The condition is checked before each tick, and the returned time is that of the first tick not
  // played.
  let now = fromMs;
  for (; now < matchMs && !isDone(); now += tickMs) {
    for (const [place, id] of [...court.players.keys()].entries()) {
      const input = steer(place);
      // The given input overrides the defaults. Without an input the player keeps his last move,
      // and the zero sequence number leaves his lag unmeasured.
      if (input) court.input(id, { seq: 0, moveX: 0, moveZ: 0, jumps: false, ...input }, now);
    }
    court.tick({ now, seconds: tickMs / 1000 });
  }
  return now;
}

/** Touches in each rally of several matches, sorted. */
function countTouches(difficulties: BotDifficulty[], matches: number) {
  const rallies: number[] = [];
  for (let seed = 1; seed <= matches; seed += 1) {
    const { court } = open(difficulties.length, seed);
    let points = 0;
    play(
      court,
      (place) => court.steer(`player-${place}`, difficulties[place] ?? 'hard'),
      () => {
        const [red, blue] = court.points;
        // The touches are still those of the finished rally, because they are reset only when the
        // next serve is placed, after the award.
        if (red + blue > points) rallies.push(court.touches);
        points = red + blue;
        // Never done, so the match is played to its time limit.
        return false;
      },
    );
  }
  return rallies.sort((a, b) => a - b);
}

test('good bots play rallies, which end all the same', () => {
  const rallies = countTouches(['hard', 'hard'], 12);
  // The median rally must have at least four touches, so a few very long ones cannot carry the
  // result.
  expect(rallies[Math.floor(rallies.length / 2)]).toBeGreaterThanOrEqual(4);
  expect(rallies.length / 12).toBeGreaterThan(5);
});

test('better bots win, and the easiest one against who stands still', () => {
  // The first of each pair plays at place 0, the second at place 1; null stands for a player who
  // gets no input.
  const pairs: [BotDifficulty | null, BotDifficulty][] = [
    [null, 'easy'],
    ['easy', 'medium'],
    ['medium', 'hard'],
  ];
  for (const [level, better] of pairs) {
    let lead = 0;
    for (let seed = 1; seed <= 10; seed += 1) {
      const { court } = open(2, seed);
      play(
        court,
        (place) => {
          const difficulty = place === 1 ? better : level;
          // For a null level this returns null, which makes the play loop send nothing.
          return difficulty && court.steer(`player-${place}`, difficulty);
        },
        () => false,
      );
      // Against a player who stands still, each single match must be won; between bots only the
      // sum of ten matches counts.
      if (!level) expect(court.points[1]).toBeGreaterThan(court.points[0]);
      lead += court.points[1] - court.points[0];
    }
    expect(lead).toBeGreaterThan(10);
  }
});

test('teams follow the order of the ids and have the same size', () => {
  expect(open(4).state.players.map(({ id }) => id)).toEqual(['player-0', 'player-1', 'player-2', 'player-3']);
  // Of the team sizes tried, only the even ones are accepted, since each side needs as many
  // players as the other.
  expect([2, 3, 4, 5, 6].filter((count) => volleyball.acceptsSeats(Array(count).fill(0)))).toEqual([2, 4, 6]);
});

test.each([
  ['on the own half', { x: -5, z: 0 }, 1, 1],
  ["on the opponent's half", { x: 5, z: 0 }, 0, 0],
  ['outside, last touched by red', { x: 9, z: 0 }, 0, 1],
  ['outside, last touched by blue', { x: -5, z: 4.5 }, 1, 0],
] as const)('a ball that lands %s', (_, { x, z }, lastSide, scorer) => {
  const { court } = open(2);
  // Skips the serve, so that the ball flies from the first step.
  court.isHeld = false;
  court.lastSide = lastSide;
  // Low and already falling, so it reaches the sand within the single tick that follows.
  court.ball = { at: { x, y: 0.4, z }, velocity: { x: 0, y: -3, z: 0 } };
  court.tick({ now: introMs, seconds: tickMs / 1000 });
  expect(court.points).toEqual(scorer === 0 ? [1, 0] : [0, 1]);
  expect(court.snapshot().data).toMatchObject({ scoringSide: scorer });
  // The point is shown for a while, then the other side serves.
  const end = play(
    court,
    () => null,
    () => court.isHeld,
    introMs,
  );
  // A precision of -2 allows a difference below 50 ms, which leaves room for the length of a tick.
  expect(end - introMs).toBeCloseTo(1500, -2);
  // Red is on the negative side, so after a point for red the ball hangs over the positive one,
  // where blue serves.
  expect(Math.sign(court.ball.at.x)).toBe(scorer === 0 ? 1 : -1);
  expect(court.snapshot().data).toMatchObject({ scoringSide: null });
});

test('a player jumps once for each press, and stays on his half', () => {
  const { court } = open(2);
  const heights: number[] = [];
  const player = court.players.get('player-0');
  if (!player) throw new Error('He is missing.');
  // The only input of this test: the run towards the net lasts because nothing replaces it, while
  // the jump is used up once.
  court.input('player-0', { seq: 1, moveX: 1, moveZ: 0, jumps: true }, 0);
  play(
    court,
    () => null,
    () => heights.push(player.at.y) > 100,
  );
  expect(Math.max(...heights)).toBeCloseTo(0.85, 1);
  // After 40 ticks, one second, he must be on the ground for good; a second jump would show here
  // as a height above 0.
  expect(heights.slice(40)).toEqual(heights.slice(40).fill(0));
  // He has run against the limit in front of the net and is still on the negative half.
  expect(player.at.x).toBeCloseTo(-0.64);
});

test('phones learn how late their inputs come, also while nothing new does', () => {
  const { court } = open(2);
  const run = { moveX: 1, moveZ: 0, jumps: false };
  court.input('player-1', { ...run, seq: 5_000_000 }, 5400);
  // The runner stops a player who is silent.
  court.input('player-1', { ...run, moveX: 0, seq: 0 }, 6000);
  // Player 0 has sent nothing and stays null. Player 1 keeps 5400 - 5000 = 400, because the later
  // input has sequence number 0.
  expect(court.snapshot().data).toMatchObject({ inputLagsMs: [null, 400] });
});

test('team-mates run around each other, and who stands is not pushed', () => {
  const { court } = open(4);
  // Places 0 and 2 are on the same side, and only team-mates push each other.
  const [runner, standing] = [court.players.get('player-0'), court.players.get('player-2')];
  if (!runner || !standing) throw new Error('A player is missing.');
  const place = { ...standing.at };
  let nearest = Number.POSITIVE_INFINITY;
  // Runs along z towards the team-mate, with a trace of x so that the way is not exactly straight.
  const run = { moveX: 0.01, moveZ: Math.sign(place.z - runner.at.z), jumps: false };
  play(
    court,
    (seat) => (seat === 0 ? run : null),
    () => {
      nearest = Math.min(nearest, Math.hypot(runner.at.x - standing.at.x, runner.at.z - standing.at.z));
      return false;
    },
  );
  expect(nearest).toBeGreaterThan(0.95);
  // The upper limit proves that they really met; without it, a runner who never came near would
  // pass too.
  expect(nearest).toBeLessThan(1.1);
  expect(Math.hypot(standing.at.x - place.x, standing.at.z - place.z)).toBeLessThan(0.1);
});

test('equal points are a draw; otherwise the better team wins, or the one that is still there', () => {
  const { court } = open(4);
  const everybody = ['player-0', 'player-1', 'player-2', 'player-3'];
  expect(court.onTimeLimit()).toEqual({ winners: everybody, losers: [], teamPoints: [0, 0] });
  court.points[1] = 2;
  const blueWins = { winners: ['player-1', 'player-3'], losers: ['player-0', 'player-2'] };
  // The winners' points come first, so blue's 2 is listed before red's 0.
  expect(court.onTimeLimit()).toEqual({ ...blueWins, teamPoints: [2, 0] });
  court.points[0] = 5;
  court.leave('player-0');
  // Player 2 still stands for red, so the match goes on.
  expect(court.ending()).toBeNull();
  court.leave('player-2');
  // Blue wins with fewer points because red has left, and both leavers are still listed as losers.
  expect(court.ending()).toEqual({ ...blueWins, teamPoints: [2, 5] });
});
