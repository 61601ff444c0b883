/*
 * Tests how committed states and the viewer's own shots become a replay. States are made with the
 * same simulation that the playback uses, so the end of a replay can be compared exactly with the
 * committed positions. The stage consists of mocks that record what would be drawn or heard, and
 * time moves by hand through play. The cases cover shots of the opponent, unanswered shots of the
 * viewer, goals, fouls and missed states.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { FootballLastShot, FootballShotInput, FootballState } from '#rules/football/football.ts';
import { createFootballKickoff } from '#rules/football/formations.ts';
import { createFootballShot, stepFootballSim } from '#rules/football/simulation.ts';
import { restingBodies } from './bodies.ts';
import { ShotPlayback } from './playback.ts';

const [me, other] = ['me', 'other'];
const player = (id: string, side: 'home' | 'away') => ({
  id,
  userId: id,
  avatarUrl: null,
  side,
  discItemId: null,
});

/**
 * No shot has been made yet: lastShot is null, which the foul test below also needs.
 */
const kickoff: FootballState = {
  game: 'football',
  status: 'playing',
  phase: 'playing',
  players: [player(me, 'home'), player(other, 'away')],
  ...createFootballKickoff('2-2', '2-2'),
  goals: { home: 0, away: 0 },
  lastShot: null,
  pendingShot: null,
  startsAt: null,
  pitchItemId: null,
  homeFormationId: '2-2',
  awayFormationId: '2-2',
  currentTurnUserId: me,
  turnStartedAt: null,
  turnDurationSeconds: 20,
  matchWinnerUserId: null,
};

const soft: FootballShotInput = { discNum: 4, dirX: 0.3, dirY: -1, power: 0.3 };

/** The state after a shot, as the server commits it. */
function commitShot(
  state: FootballState,
  userId: string,
  shot: FootballShotInput,
  eventId: string,
): FootballState {
  const side = userId === me ? 'home' : 'away';
  // Gives nothing when the shot cannot be made, for example with an unknown disc; the helper then
  // throws, so that a wrong test setup is noticed.
  const sim = createFootballShot(state.discs, state.ball, { ...shot, side }, null);
  if (!sim) throw new Error('impossible shot');
  while (!sim.done) stepFootballSim(sim);
  const lastShot: FootballLastShot = { ...shot, userId, eventId };
  // Copied because the goal is added in place; the state passed in must stay usable for other
  // tests.
  const goals = { ...state.goals };
  if (sim.scoredSide) {
    lastShot.scoredSide = sim.scoredSide;
    goals[sim.scoredSide] += 1;
    // After a goal the committed positions are already those of the next kickoff. The ball in the
    // net is therefore in no committed state and has to come from the replay.
    return { ...state, ...createFootballKickoff('2-2', '2-2'), goals, lastShot };
  }
  // Committed bodies have no speed, so the replay must also end with speeds of zero to be equal.
  return { ...state, ...restingBodies(sim), lastShot };
}

/** The ball in front of the top goal, with a disc of "home" behind it; not at a kickoff. */
const chance: FootballState = {
  ...commitShot(kickoff, other, soft, 'before'),
  discs: [{ id: 'home-1', side: 'home', num: 1, x: 210, y: 120, vx: 0, vy: 0 }],
  ball: { x: 210, y: 60, vx: 0, vy: 0 },
};
/**
 * Straight up: from the disc at y 120 through the ball at y 60 to the goal line at y 0.
 */
const goalShot: FootballShotInput = { discNum: 1, dirX: 0, dirY: -1, power: 0.8 };

/**
 * Shared by all tests, so the calls are cleared before each one.
 */
const stage = {
  begin: vi.fn(),
  step: vi.fn(),
  spin: vi.fn(),
  burst: vi.fn(),
  end: vi.fn(),
  whistle: vi.fn(),
  celebrate: vi.fn(),
  settle: vi.fn(),
  changed: vi.fn(),
};
let playback: ShotPlayback;

/**
 * Moves the playback and the fake timers together in steps of 17 ms, so both see the same time
 * pass. The time is rounded up to whole steps: play(100) makes 6 of them, 102 ms.
 */
function play(ms: number) {
  for (let time = 0; time < ms; time += 17) {
    playback.advance(0.017);
    vi.advanceTimersByTime(17);
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  playback = new ShotPlayback(stage);
  playback.viewerId = me;
});
afterEach(() => vi.useRealTimers());

const bodiesOf = ({ ball, discs }: FootballState) => ({ ball, discs });

describe('shots of the opponent', () => {
  it('are shown one after the other, each with its own score, and end where the server has them', () => {
    const first = commitShot(kickoff, other, soft, '1');
    // The score is set by hand, so that the two states can be told apart while the first shot is
    // shown.
    const second = { ...commitShot(first, other, { ...soft, discNum: 5 }, '2'), goals: { home: 0, away: 1 } };
    playback.push(kickoff);
    playback.push(first);
    playback.push(second);
    // The same state can arrive twice; its shot must not be queued again.
    playback.push(second);
    expect(stage.begin).toHaveBeenCalledTimes(1);
    // The score of the second shot stays hidden until that shot has been shown.
    expect(playback.state?.goals.away).toBe(0);
    play(12_000);
    expect(stage.begin).toHaveBeenCalledTimes(2);
    expect(playback.state).toBe(second);
    expect(playback.bodies).toEqual(bodiesOf(second));
    expect(playback.isBusy).toBe(false);
  });

  it('end in exactly the committed positions before these are taken', () => {
    const state = commitShot(kickoff, other, soft, '1');
    playback.push(kickoff);
    playback.push(state);
    // Advances the playback alone, in steps other than those of play, and stops as soon as nothing
    // moves.
    while (playback.isMoving) playback.advance(0.013);
    // The committed state has not been taken yet, so the equal positions below come from the
    // replay itself. A difference would be seen as a jump.
    expect(stage.settle).not.toHaveBeenCalled();
    expect(playback.bodies).toEqual(bodiesOf(state));
  });

  it('are not shown on a hidden page, nor when the board starts with them', () => {
    const state = commitShot(kickoff, other, soft, '1');
    // The first state sets the scene: its last shot happened before the board was opened.
    playback.push(state);
    const next = commitShot(state, other, soft, '2');
    // False stands for a hidden page, as Pitch passes it.
    playback.push(next, false);
    expect(stage.begin).not.toHaveBeenCalled();
    expect(playback.bodies).toEqual(bodiesOf(next));
  });

  it('jump to the committed positions when the disc does not exist', () => {
    const state = { ...commitShot(kickoff, other, soft, '1') };
    playback.push(kickoff);
    // The positions are those of a real shot, but lastShot names a disc that is not on the pitch,
    // so no replay can lead to them.
    playback.push({ ...state, lastShot: { ...soft, discNum: 9, userId: other, eventId: '1' } });
    play(500);
    expect(playback.bodies).toEqual(bodiesOf(state));
    expect(playback.isBusy).toBe(false);
  });
});

describe('a shot of the viewer', () => {
  const committed = commitShot(kickoff, me, soft, '1');

  it.each([
    ['during its replay', 100],
    ['after its replay', 8000],
  ])('is shown once when the server confirms it %s', (_, ms) => {
    playback.push(kickoff);
    playback.shoot(soft);
    play(ms);
    // Still busy after 8000 ms, when the replay is long over: the answer is what frees the viewer,
    // not the end of the movement.
    expect(playback.isBusy).toBe(true);
    playback.push(committed);
    play(8000);
    // The confirmed shot equals the one already shown and is not replayed.
    expect(stage.begin).toHaveBeenCalledTimes(1);
    expect(playback.bodies).toEqual(bodiesOf(committed));
    expect(playback.isBusy).toBe(false);
  });

  it.each([
    ['during its replay', 50],
    ['after its replay', 8000],
  ])('is taken back when the server refuses it %s', (_, ms) => {
    playback.push(kickoff);
    playback.shoot(soft);
    play(ms);
    // A refusal arrives as a new object with the old content: lastShot is still null, so the shot
    // was not accepted.
    playback.push({ ...kickoff });
    play(8000);
    expect(playback.bodies).toEqual(bodiesOf(kickoff));
    expect(playback.isBusy).toBe(false);
  });

  it('is replaced by the one that the server made when the time ran out', () => {
    // Same viewer and same turn, but disc 5 instead of 4, so it cannot pass for a confirmation.
    const automatic = commitShot(kickoff, me, { ...soft, discNum: 5 }, '1');
    playback.push(kickoff);
    playback.shoot(soft);
    play(50);
    playback.push(automatic);
    play(12_000);
    // Once for the viewer's own shot and once for the one that replaced it.
    expect(stage.begin).toHaveBeenCalledTimes(2);
    expect(playback.bodies).toEqual(bodiesOf(automatic));
    expect(playback.isBusy).toBe(false);
  });

  it('does not block the game when only later shots arrive', () => {
    // Built on the viewer's committed shot, which is never pushed itself. Its lastShot belongs to
    // the opponent, so the playback gets no direct answer to the shot it waits for.
    const later = commitShot(committed, other, soft, '2');
    playback.push(kickoff);
    playback.shoot(soft);
    play(8000);
    playback.push(later);
    play(12_000);
    expect(playback.bodies).toEqual(bodiesOf(later));
    expect(playback.isBusy).toBe(false);
  });
});

it('keeps the end of a match that comes during a shot', () => {
  const state = commitShot(kickoff, other, soft, '1');
  // Has the same lastShot as the state before and differs in status and winner, so it brings no
  // new shot and could easily be lost.
  const ended = { ...state, status: 'finished', matchWinnerUserId: me };
  playback.push(kickoff);
  playback.push(state);
  play(100);
  playback.push(ended);
  play(8000);
  expect(playback.state).toBe(ended);
});

describe('a goal', () => {
  const scored = commitShot(chance, me, goalShot, 'goal');

  it.each([
    ['گل!', me],
    ['گل حریف!', other],
  ])('is announced as "%s" and followed by a kickoff', (text, viewerId) => {
    // The goal is the same in both runs; the viewer's side decides the text and the "mine" flag.
    playback.viewerId = viewerId;
    playback.push(chance);
    playback.push(scored);
    // play(17) makes exactly one step, so the loop stops in the first step without movement.
    while (playback.isMoving) play(17);
    expect(stage.burst).toHaveBeenCalledExactlyOnceWith('home');
    // True because the match goes on and a kickoff follows.
    expect(stage.celebrate).toHaveBeenCalledExactlyOnceWith('home', true);
    play(600);
    expect(playback.goalFlash).toEqual({ text, mine: viewerId === me });
    // The pitch begins at y 0, so the ball still lies in the net although the committed state has
    // it back at the kickoff.
    expect(playback.bodies.ball.y).toBeLessThan(0);
    play(2000);
    expect(playback.goalFlash).toBeNull();
    expect(playback.bodies).toEqual(bodiesOf(scored));
  });

  it('that wins the match stays in the net', () => {
    playback.push(chance);
    // A finished match has no next kickoff, so the committed kickoff positions must not be taken.
    playback.push({ ...scored, status: 'finished' });
    play(8000);
    expect(playback.bodies.ball.y).toBeLessThan(0);
    expect(stage.celebrate).toHaveBeenCalledExactlyOnceWith('home', false);
    expect(stage.whistle).toHaveBeenCalledExactlyOnceWith('end');
  });

  it('directly from the kickoff is a foul, announced once', () => {
    // Without a last shot the position counts as a kickoff, from which a direct goal is a foul.
    const start = { ...chance, lastShot: null };
    const foul: FootballState = {
      ...kickoff,
      lastShot: { ...goalShot, userId: me, eventId: 'foul', foul: 'kickoff_goal' },
    };
    playback.push(start);
    playback.shoot(goalShot);
    // Arrives before the replay has advanced at all; the foul must still wait for its moment in
    // the replay.
    playback.push(foul);
    while (!playback.goalFlash) play(17);
    expect(stage.celebrate).not.toHaveBeenCalled();
    expect(playback.goalFlash).toEqual({ text: 'خطا', mine: false, foul: true });
    play(2000);
    // A copy with the same event, as a later update could bring it; neither flash nor whistle may
    // come again.
    playback.push({ ...foul });
    expect(playback.goalFlash).toBeNull();
    expect(stage.whistle).toHaveBeenCalledTimes(1);
  });
});

it('takes the positions after a lost connection in which shots were missed', () => {
  // Labels a state with its turn and its last shot with the turn before. In turn 3 the shot
  // carries "turn 2"; a null lastShot stays null.
  const inTurn = (number: number, { lastShot, ...state }: FootballState): FootballState => ({
    ...state,
    lastShot: lastShot && { ...lastShot, turnStartedAt: `turn ${number - 1}` },
    turnStartedAt: `turn ${number}`,
  });
  playback.push(inTurn(1, kickoff));
  const first = commitShot(kickoff, me, soft, '1');
  const second = commitShot(first, other, { ...soft, discNum: 3, dirY: 1 }, '2');
  // The playback knows turn 1, but this shot was made in turn 2. The shot of turn 1 is missing, so
  // a replay would start from wrong positions and the committed ones are taken directly.
  playback.push(inTurn(3, second));
  expect(playback.isBusy).toBe(false);
  expect(playback.bodies).toEqual(restingBodies(second));
  // The next one is shown again.
  playback.push(inTurn(4, commitShot(second, other, soft, '3')));
  // The shot of turn 3 fits the state of turn 3 taken above, so replays work again after the gap.
  expect(playback.isBusy).toBe(true);
});
