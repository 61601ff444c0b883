/*
 * Tests the football rules first as plain functions on hand-made states, then through a server
 * with two sockets. The helpers `choose` and `shoot` feed actions into `football.apply` with a
 * chosen time, so turns and delays can be checked to the millisecond. Most rule tests start from
 * `playing` or from a layout that `lay` derives from it. Bots are tested with seeded randomness,
 * which makes their shots repeatable.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import type { FootballDisc, FootballSide } from '#rules/football/football.ts';
import { createFootballKickoff } from '#rules/football/formations.ts';
import { footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';
import { createRandom } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { letTimePass, openRoom, type Seat, send, start, until } from '../../rooms/testTable.ts';
import { signIn, startTestServer, type TestServer } from '../../testPlayer.ts';
import { beginMatch, botPlayer, playMatch } from '../selfPlay.ts';
import { football, type State } from './football.ts';

const random = createRandom(1);
const centreX = footballPitchWidth / 2;
/**
 * Ann is home and shoots towards y = 0, so `up` aims at the opponent's goal and `down` at her own.
 */
const up = { discNum: 1, dirX: 0, dirY: -1, power: 1 };
const down = { ...up, dirY: 1 };
const choose = (state: State, userId: string, formationId: string, now = 0) =>
  football.apply(
    state,
    userId,
    { type: 'football:choose_formation', payload: { formationId } },
    { now, random },
  );
const shoot = (state: State, userId: string, payload: object, now: number) =>
  football.apply(state, userId, { type: 'football:shoot', payload }, { now, random });

/**
 * The same formations as in `playing`, so a state that was set up again after a goal or foul must
 * match it.
 */
const kickoff = createFootballKickoff('2-2', '1-3');
/** Ann ("home") is on turn from `turnStart`, and it is no kickoff. */
const turnStart = 3000;
/**
 * Both choices are made at time 0, and the kickoff delay of 3000 ms puts the first turn at
 * `turnStart`. The plain last shot by Bob replaces null, which would make the next shot a kickoff.
 */
const playing: State = {
  ...choose(choose(beginMatch(football, 2, random), 'ann', '2-2'), 'bob', '1-3'),
  lastShot: { ...down, eventId: 'x', userId: 'bob' },
};

/** One disc of Ann's and the ball, with a free way between them. */
function lay(discY: number, ballY: number): State {
  // The disc has number 1, which `up` and `down` name, and shares its x with the ball, so a
  // vertical shot hits the ball squarely.
  const discs: FootballDisc[] = [{ id: 'home-1', side: 'home', num: 1, x: centreX, y: discY, vx: 0, vy: 0 }];
  return { ...playing, discs, ball: { x: centreX, y: ballY, vx: 0, vy: 0 } };
}
/**
 * The ball lies 60 from the goal line with the disc 60 behind it, so `up` drives it in; the next
 * layout mirrors this at the other end.
 */
const beforeTop = lay(120, 60);
const beforeOwnGoal = lay(footballPitchHeight - 120, footballPitchHeight - 60);

test('both choose a formation, then the first player kicks off', () => {
  const begun = beginMatch(football, 2, random);
  // Bob may choose before Ann, as choosing has no turn order; no one is on turn until both are
  // done.
  const chosen = choose(begun, 'bob', '1-3', 500);
  expect(chosen).toMatchObject({
    phase: 'choosing_formation',
    awayFormationId: '1-3',
    currentTurnUserId: null,
  });
  expect(() => choose(chosen, 'bob', '2-2', 600)).toThrow('Formation already chosen');
  // The second choice at 700 starts the play, and 700 + 3000 gives the kickoff at 3.7 seconds.
  expect(choose(chosen, 'ann', '2-2', 700)).toMatchObject({
    ...kickoff,
    phase: 'playing',
    currentTurnUserId: 'ann',
    startsAt: '1970-01-01T00:00:03.700Z',
    turnStartedAt: '1970-01-01T00:00:03.700Z',
  });
  // Who has not chosen in time gets the first formation.
  expect(football.dueAt(chosen)).toBe(21_000);
  // Ann gets the default 2-2, while the 1-3 that Bob chose is kept.
  const late = football.onDue(chosen, { now: 21_000, random });
  expect(late).toMatchObject({ phase: 'playing', homeFormationId: '2-2', awayFormationId: '1-3' });
});

describe('after a shot', () => {
  // The last column holds what the rules add to the stored shot: nothing, the side that scored, or
  // the foul. An empty object also means that the pitch is not set up again and the shorter pause
  // applies. The foul case differs from the goal case just in its null `lastShot`.
  test.each<[string, State, object, goals: [number, number], next: string, last: object]>([
    ['that hits nothing, the other side shoots', lay(300, 60), down, [0, 0], 'bob', {}],
    ['into the goal, who conceded it kicks off', beforeTop, up, [1, 0], 'bob', { scoredSide: 'home' }],
    ['into the own goal, the shooter kicks off', beforeOwnGoal, down, [0, 1], 'ann', { scoredSide: 'away' }],
    [
      'from a kickoff into the goal, it was a foul',
      { ...beforeTop, lastShot: null },
      up,
      [0, 0],
      'bob',
      { foul: 'kickoff_goal' },
    ],
  ])('%s', (_name, state, payload, [home, away], next, last) => {
    const after = shoot(state, 'ann', payload, turnStart);
    // These two fields come from the turn and not from the shot, so they are dropped before the
    // exact comparison.
    const { eventId: _, turnStartedAt: __, ...lastShot } = after.lastShot ?? {};
    expect(after).toMatchObject({ status: 'playing', goals: { home, away }, currentTurnUserId: next });
    expect(lastShot).toEqual({ ...payload, ...last, userId: 'ann' });
    const isAnnounced = Object.keys(last).length > 0;
    if (isAnnounced) expect(after).toMatchObject(kickoff);
    // The wait is the replay's length plus a pause of 1700 ms after a goal or foul, else 300 ms.
    // It must exceed the pause alone, since the replay takes time too.
    const waits = Date.parse(after.turnStartedAt ?? '') - turnStart;
    expect(waits).toBeGreaterThan(isAnnounced ? 1700 : 300);
    expect(waits).toBeLessThan(12_000);
  });

  test('that decides the match, the ball stays in the goal until clients have shown it', () => {
    const after = shoot({ ...beforeTop, goals: { home: 2, away: 2 } }, 'ann', up, turnStart);
    expect(after).toMatchObject({
      status: 'finished',
      matchWinnerUserId: 'ann',
      goals: { home: 3, away: 2 },
    });
    // Above the goal line y is negative. A new kickoff would have put the ball back on the pitch,
    // and clients would miss the deciding goal.
    expect(after.ball.y).toBeLessThan(0);
    const ending = football.ending(after);
    expect(ending).toMatchObject({ winners: ['ann'], losers: ['bob'] });
    expect(ending?.shownUntil).toBeGreaterThan(turnStart);
  });
});

// The formation case carries a valid shot, because the payload is checked before the phase. Disc 6
// and the zero direction fit the payload's shape and fail in the simulation, whereas 1e200 is
// stopped by the shape: its square would overflow to infinity.
test.each<[string, State, string, object, string]>([
  [
    'while formations are chosen',
    beginMatch(football, 2, random),
    'ann',
    up,
    'Formation selection is still in progress',
  ],
  ['out of turn', playing, 'bob', up, 'Not your turn'],
  ['of a disc that is not there', playing, 'ann', { ...up, discNum: 6 }, 'Invalid game action'],
  ['without a direction', playing, 'ann', { ...up, dirY: 0 }, 'Invalid game action'],
  ['with a direction too long to measure', playing, 'ann', { ...up, dirY: 1e200 }, 'Invalid game action'],
  ['with too much power', playing, 'ann', { ...up, power: 1.1 }, 'Invalid game action'],
  ['without numbers', playing, 'ann', { ...up, dirX: null }, 'Invalid game action'],
])('no shot %s', (_name, state, userId, payload, reason) => {
  expect(() => shoot(state, userId, payload, turnStart)).toThrow(reason);
});

test('no shot before the last one has been shown', () => {
  // One millisecond early is refused, and the exact start of the turn is accepted.
  expect(() => shoot(playing, 'ann', up, turnStart - 1)).toThrow('Wait for the previous shot to finish');
  expect(shoot(playing, 'ann', up, turnStart).currentTurnUserId).toBe('bob');
});

test('a turn that runs out is a weak shot, a restart gives the turn again', () => {
  // The shot made for Ann is stored under her id, and the turn passes on as if she had played it
  // herself.
  const after = football.onDue(playing, { now: 24_000, random });
  expect(after).toMatchObject({ currentTurnUserId: 'bob', lastShot: { userId: 'ann' } });
  // Both times move from 3 to 8 seconds; the last shot stays, so the turn does not turn into a
  // kickoff.
  expect(football.postpone(playing, 5000, 5000)).toMatchObject({
    startsAt: '1970-01-01T00:00:08.000Z',
    turnStartedAt: '1970-01-01T00:00:08.000Z',
    lastShot: playing.lastShot,
  });
});

test('a bot at a kickoff does not shoot directly into the goal, but does when it may', () => {
  // Three seeds give three different hands; the shots go through `apply`, so the result is that of
  // the real rules and not of the bot's own rating.
  const scores = (state: State) =>
    [1, 2, 3].map((seed) => {
      const action = football.botMove(state, 'ann', 'hard', createRandom(seed));
      return action && football.apply(state, 'ann', action, { now: turnStart, random }).lastShot;
    });
  expect(scores(beforeTop)).toMatchObject(Array(3).fill({ scoredSide: 'home' }));
  // At a kickoff, a ball in either goal is recorded as a foul, so its absence shows that no shot
  // went in.
  for (const shot of scores({ ...playing, lastShot: null })) expect(shot).not.toHaveProperty('foul');
});

test.each<BotDifficulty>(['easy', 'medium', 'hard'])('a bot of the level %s sees an open goal', (level) => {
  const [shooter] = beforeTop.discs;
  // The others cannot reach the ball from behind.
  const others = [1, 2, 3, 4].map((num) => ({ ...shooter, id: `home-${num}`, num, x: 60 * num, y: 30 }));
  const discs = [...others, { ...shooter, id: 'home-5', num: 5 }] as FootballDisc[];
  for (let seed = 1; seed <= 5; seed += 1) {
    const action = football.botMove({ ...beforeTop, discs }, 'ann', level, createRandom(seed));
    expect(action?.payload).toMatchObject({ discNum: 5 });
  }
});

test('matches of bots end with goals, and the better one wins', () => {
  const winners = [1, 2].map((seed) => {
    const { state } = playMatch(football, seed, [botPlayer(football, 'easy'), botPlayer(football, 'hard')]);
    // Three goals on one side prove that the match was decided by play and not by the clock.
    expect(Math.max(state.goals.home, state.goals.away)).toBe(3);
    return state.matchWinnerUserId;
  });
  expect(winners).toEqual(['bob', 'bob']);
});

describe('at the table', () => {
  let server: TestServer;
  let seats: Seat[];
  // A fresh server for each test lets the same phone numbers sign in again without leftovers.
  beforeEach(async () => {
    server = await startTestServer();
    const people = [await signIn(server, '+989171170001'), await signIn(server, '+989171170002')];
    seats = await openRoom(people, 'football');
    await start(seats);
  });
  afterEach(() => {
    for (const { socket } of seats) socket.close();
    return server.close();
  });

  async function finishLoading() {
    for (const { matchId, roomId, socket } of seats) socket.emit('game:client-ready', { roomId, matchId });
    await until('it begins', () => seats.every(({ state }) => state?.status === 'playing'));
  }

  test('the match begins behind the loading gate; both may choose at the same moment', async () => {
    const [home, away] = seats;
    if (!home || !away) throw new Error('Two players are needed.');
    expect(home.state?.status).toBe('loading');
    await finishLoading();
    // Both choices name this version, although the first one to arrive already raises it. The
    // second still counts because the module lists the choice among its simultaneous actions,
    // hence the version grows by 2.
    const { version } = home;
    const choice = (side: FootballSide) => ({ formationId: side === 'home' ? '1-3' : '3-1' });
    send(home, 'football:choose_formation', choice('home'), { baseVersion: version });
    send(away, 'football:choose_formation', choice('away'), { baseVersion: version });
    await until('both have chosen', () => home.version === version + 2);
    expect(home.state).toMatchObject({ phase: 'playing', homeFormationId: '1-3', awayFormationId: '3-1' });
    expect(home.state).not.toHaveProperty('shownUntil');
    // Now the match is in play, and the same old version is refused before the football rules can
    // answer with a reason of their own.
    send(away, 'football:choose_formation', choice('home'), { baseVersion: version });
    await until('a late choice is refused', () => away.rejected.length > 0);
    // Clients show this reason to nobody.
    expect(away.rejected[0]?.reason).toBe('Stale baseVersion');
  });

  test('who leaves loses', async () => {
    const [home, away] = seats;
    if (!home || !away) throw new Error('Two players are needed.');
    await finishLoading();
    letTimePass(server, home.matchId);
    await away.socket.emitWithAck('game:leave', { roomId: away.roomId, matchId: away.matchId });
    await until('the result is there', () => home.finished.length > 0);
    expect(home.finished[0]?.result).toMatchObject({ winners: [home.player.id], losers: [away.player.id] });
  });
});
