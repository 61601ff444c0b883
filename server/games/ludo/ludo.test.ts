/*
 * Checks the Ludo module through the calls that a match makes: begin, apply, onDue, onTimeLimit
 * and ending. Single rules are tried on positions laid by hand with chosen dice. Whole matches are
 * then played from numbered seeds, with the position checked after each action and refusals tried
 * at intervals. The last tests measure the bots against random play and look at single decisions
 * of the best one. States are reused after an action, so the tests rely on `apply` leaving its
 * input unchanged.
 */
import { isDeepStrictEqual } from 'node:util';
import { describe, expect, test } from 'vitest';
import { getLudoMoves, ludoTrackSquare } from '#rules/ludo/ludo.ts';
import { createRandom } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { Refusal } from '../../refusal.ts';
import { botPauseMs } from '../botPause.ts';
import type { GameAction, Moment } from '../module.ts';
import { plainSeat } from '../plainSeat.ts';
import { ludo, type State } from './ludo.ts';

/** `LUDO_MATCHES=1000 npx vitest run server/games/ludo` plays the long versions. */
const matchCount = Number(process.env.LUDO_MATCHES ?? 30);
/** The longest of thousands of matches took a third of this many actions. */
const longestMatch = 4000;
/**
 * The order is the order of the seats, so sara has the first turn.
 */
const names = ['sara', 'reza', 'mina', 'arash'];

function begin(playerCount: number, random = createRandom(1)): State {
  const players = names.slice(0, playerCount).map(plainSeat);
  return ludo.begin(ludo.create({ players, ownerId: 'sara', settings: {}, random }), 0);
}

/** Sets the tokens of each player; the first player rolls. */
const lay = (state: State, tokens: number[][]): State => ({
  ...state,
  players: state.players.map((player, index) => ({
    ...player,
    tokens: player.tokens.map((token, place) => ({ ...token, progress: tokens[index]?.[place] ?? -1 })),
  })),
});

/** A random source that rolls these values in order. */
const rolling = (...values: number[]): Moment => ({
  now: 0,
  // Aims at the middle of the range for a value, away from rounding at its edges: 6 gives 5.5 / 6,
  // and the roll takes 1 + floor(5.5) = 6. When the values run out, it rolls 1.
  random: () => ((values.shift() ?? 1) - 0.5) / 6,
});

const rollAction: GameAction = { type: 'ludo:roll', payload: {} };
/**
 * The index is `unknown` so that malformed payloads can be sent too.
 */
const moveAction = (tokenIndex: unknown): GameAction => ({ type: 'ludo:move', payload: { tokenIndex } });

/**
 * Gives the message of a refusal, or null if the action is accepted; the resulting state is
 * dropped. Other errors are thrown on, so that a crash can't pass for a refusal.
 */
function refusal(state: State, userId: string, action: GameAction): string | null {
  try {
    ludo.apply(state, userId, action, { now: 0, random: () => 0 });
    return null;
  } catch (error) {
    if (error instanceof Refusal) return error.message;
    throw error;
  }
}

const progressOf = ({ players }: State) =>
  players.map(({ tokens }) => tokens.map(({ progress }) => progress));

describe('a turn', () => {
  test('passes without a move, goes on after a six and burns at the third', () => {
    const start = begin(3);
    // With four tokens in the base a 5 moves nothing, so the roll is wasted and the turn passes.
    const passed = ludo.apply(start, 'sara', rollAction, rolling(5));
    expect(passed).toMatchObject({
      currentTurnUserId: 'reza',
      phase: 'rolling',
      diceValue: null,
      rollSequence: 1,
      lastRoll: { value: 5, wasted: true },
    });

    // The first six brings token 0 from -1 to 0, the second takes it from 0 to 6. Sara keeps the
    // turn both times, and with it the count of sixes.
    const twice = [6, 6].reduce((state, value) => {
      const rolled = ludo.apply(state, 'sara', rollAction, rolling(value));
      expect(rolled).toMatchObject({ phase: 'moving', diceValue: 6, lastRoll: { value: 6, wasted: false } });
      const moved = ludo.apply(rolled, 'sara', moveAction(0), rolling());
      expect(moved).toMatchObject({ currentTurnUserId: 'sara', phase: 'rolling' });
      return moved;
    }, start);
    expect(progressOf(twice)[0]).toEqual([6, -1, -1, -1]);
    const burnt = ludo.apply(twice, 'sara', rollAction, rolling(6));
    expect(burnt).toMatchObject({ currentTurnUserId: 'reza', lastRoll: { value: 6, wasted: true } });
    // The third six is not played: the tokens stay where the second left them.
    expect(progressOf(burnt)).toEqual(progressOf(twice));

    // The count restarts with every turn.
    const next = ludo.apply(burnt, 'reza', rollAction, rolling(6));
    expect(next).toMatchObject({ currentTurnUserId: 'reza', phase: 'moving' });
  });

  test('a six that moves nothing still gives another roll', () => {
    // Progress ends at 43. Even the hindmost token would need 39 + 6 = 45, so none can move.
    const state = lay(begin(2), [[40, 41, 42, 39]]);
    const rolled = ludo.apply(state, 'sara', rollAction, rolling(6));
    expect(rolled).toMatchObject({ currentTurnUserId: 'sara', phase: 'rolling', lastRoll: { wasted: true } });
  });

  test('captures in the same state, and the last token home wins', () => {
    // Colours 0 and 2: progress 20 of one is progress 0 of the other.
    const state = lay(begin(2), [[18], [0, 5]]);
    // 18 + 2 = 20 is the square of reza's token 0. It goes back to -1, while his token at 5 stays.
    const rolled = ludo.apply(state, 'sara', rollAction, rolling(2));
    const moved = ludo.apply(rolled, 'sara', moveAction(0), rolling());
    expect(moved.lastMove).toMatchObject({
      from: 18,
      to: 20,
      captured: [{ userId: 'reza', tokenIndex: 0 }],
    });
    expect(progressOf(moved)).toEqual([
      [20, -1, -1, -1],
      [-1, 5, -1, -1],
    ]);

    // 38 + 2 = 40 is the one home place still free, and the fourth token in it wins. The result is
    // shown for 3000 ms, so an end at 500 gives 3500.
    const last = ludo.apply(lay(begin(2), [[43, 42, 41, 38], [30]]), 'sara', rollAction, rolling(2));
    const won = ludo.apply(last, 'sara', moveAction(3), { ...rolling(), now: 500 });
    expect(won).toMatchObject({
      status: 'finished',
      matchWinnerUserId: 'sara',
      currentTurnUserId: null,
      endedBy: null,
    });
    expect(ludo.ending(won)).toEqual({ winners: ['sara'], losers: ['reza'], shownUntil: 3500 });
  });

  test('the clock rolls and moves for who does neither', () => {
    const late = ludo.onDue(begin(2), rolling(6));
    expect(late).toMatchObject({ currentTurnUserId: 'sara', phase: 'moving' });
    // 0.9 is above the carelessness of a medium bot, so the moves are rated. The four tokens in
    // the base are worth the same, so the test asks that one has left it, not which.
    const moved = ludo.onDue(late, { now: 0, random: () => 0.9 });
    expect(progressOf(moved)[0]?.filter((progress) => progress === 0)).toHaveLength(1);
  });
});

// Tokens home count first, then steps, where leaving the base is a step too. In the third row a
// token at 20 has made 21 steps, and tokens at 10 and 9 have made 11 + 10 = 21. Places missing in
// a row are tokens in the base.
test.each<[string, number[][], winners: string[], losers: string[]]>([
  ['more tokens home', [[39, 39, 39], [40], [], [5]], ['reza'], ['sara', 'arash', 'mina']],
  ['then more steps', [[40, 3], [40, 9], [40], [43]], ['reza'], ['sara', 'arash', 'mina']],
  ['two who are level share the first place', [[20], [], [10, 9], [1]], ['sara', 'mina'], ['arash', 'reza']],
  ['nobody ahead is a draw', [[], [], [], []], names, []],
])('out of time: %s', (_rule, tokens, winners, losers) => {
  const ended = ludo.onTimeLimit(lay(begin(4), tokens), { now: 100, random: () => 0 });
  // A shared first place has several winners in the ending, but no single match winner in the
  // state.
  const winnerId = winners.length === 1 ? winners[0] : null;
  expect(ended).toMatchObject({ status: 'finished', endedBy: 'time_limit', matchWinnerUserId: winnerId });
  expect(ludo.ending(ended)).toEqual({ winners, losers, shownUntil: 3100 });
});

/** Invariants of every position. */
function expectSound({ players }: State) {
  const squares: number[] = [];
  const isSound = players.every(({ colorIndex, tokens }) => {
    // Tokens in the base are left out, as several may wait there together.
    const out = tokens.map(({ progress }) => progress).filter((progress) => progress >= 0);
    for (const progress of out) {
      const square = ludoTrackSquare(colorIndex, progress);
      if (square !== null) squares.push(square);
    }
    const isInRange = tokens.every(({ progress }) => progress >= -1 && progress <= 43);
    return tokens.length === 4 && isInRange && new Set(out).size === out.length;
  });
  // Home places give no square, so `squares` holds the shared track alone. A repeated square means
  // that two tokens stand on it, which a capture should have prevented.
  if (!isSound || new Set(squares).size !== squares.length) expect.fail(JSON.stringify(players));
}

/** Tries all actions of the player on turn and of another player. */
function expectRefusals(state: State, userId: string, other: string) {
  // Can be called in the middle of a match: the states from accepted actions are dropped, and
  // `refusal` brings its own random source, so the dice of the match stay the same.
  const isRolling = state.phase === 'rolling';
  const movable = getLudoMoves(state, userId, state.diceValue).map(({ tokenIndex }) => tokenIndex);
  const expectedMove = (index: number) => {
    if (isRolling) return 'Roll the dice first';
    return movable.includes(index) ? null : 'Illegal move';
  };
  // The other player sends a well-formed action, because a malformed one is refused before the
  // turn is checked. For that reason the text '0' gets the same answer in both phases. Indexes -1
  // and 4 lie just outside the four tokens.
  const answers = [
    refusal(state, userId, rollAction),
    refusal(state, other, isRolling ? rollAction : moveAction(movable[0])),
    refusal(state, userId, moveAction('0')),
    ...[-1, 0, 1, 2, 3, 4].map((index) => refusal(state, userId, moveAction(index))),
  ];
  expect(answers).toEqual([
    isRolling ? null : 'Dice already rolled this turn',
    'Not your turn',
    'Invalid game action',
    ...[-1, 0, 1, 2, 3, 4].map(expectedMove),
  ]);
}

test('a bot thinks only about a choice', () => {
  const pauseAfter = (tokens: number[], ...rolls: number[]) => {
    // Plays the given rolls first; without any, the bot is still to roll.
    const state = rolls.reduce(
      (last, value) => ludo.apply(last, 'sara', rollAction, rolling(value)),
      lay(begin(2), [tokens]),
    );
    return botPauseMs(ludo, state, 'sara', 'medium', () => 1);
  };
  expect(pauseAfter([5, 20, -1, -1])).toBe(1000);
  expect(pauseAfter([5, -1, -1, -1], 3)).toBe(1000);
  // Four tokens can leave with the six, but they start from the same place, so there is nothing to
  // think about. In the next case 5 and 20 are different starts.
  expect(pauseAfter([-1, -1, -1, -1], 6)).toBe(1000);
  expect(pauseAfter([5, 20, -1, -1], 3)).toBe(2500);
});

test.each([2, 3, 4])(
  '%i players: every match comes to its end by the rules alone',
  { timeout: 600_000 },
  (count) => {
    for (let seed = 0; seed < matchCount; seed += 1) {
      // One source serves the dice, the bots and the clock, so a seed number is enough to replay a
      // match that failed.
      const random = createRandom(seed);
      let state = begin(count, random);
      let actions = 0;
      while (!ludo.ending(state)) {
        const userId = state.currentTurnUserId ?? '';
        const other = names.find((id) => id !== userId) ?? '';
        if (actions % 7 === 0) expectRefusals(state, userId, other);
        const difficulty: BotDifficulty = (['easy', 'medium', 'hard'] as const)[actions % 3] ?? 'easy';
        const action = ludo.botMove(state, userId, difficulty, random);
        const moment = { now: actions * 1000, random };
        // About one action in ten is left to the clock, which mixes `onDue` into the match. It
        // also steps in when the bot has no action.
        state =
          action && random() > 0.1 ? ludo.apply(state, userId, action, moment) : ludo.onDue(state, moment);
        expectSound(state);
        actions += 1;
        if (actions > longestMatch) expect.fail(`Match ${seed} does not end.`);
      }
      // Without a time limit there is no draw: one player wins and the others lose.
      expect(ludo.ending(state)?.losers).toHaveLength(count - 1);
    }
  },
);

/** Wins of a bot against random moves. */
function playAgainstChance(difficulty: BotDifficulty, seed: number): string | null {
  const random = createRandom(seed);
  // The bot takes the first seat for even seeds and the second for odd ones, which evens out the
  // advantage of beginning.
  const bot = names[seed % 2];
  let state = begin(2, random);
  while (!ludo.ending(state)) {
    const userId = state.currentTurnUserId ?? '';
    const moves = getLudoMoves(state, userId, state.diceValue);
    const anyMove = moveAction(moves[Math.floor(random() * moves.length)]?.tokenIndex);
    const chance = state.phase === 'rolling' ? rollAction : anyMove;
    const action = userId === bot ? ludo.botMove(state, userId, difficulty, random) : chance;
    state = ludo.apply(state, userId, action ?? rollAction, { now: 0, random });
  }
  return state.matchWinnerUserId === bot ? 'bot' : 'chance';
}

test('better bots win more matches against chance', { timeout: 600_000 }, () => {
  const share = (difficulty: BotDifficulty) => {
    // At least 200 matches, since the shares of a short run would vary too much. Each difficulty
    // gets the same seeds.
    const matches = Math.max(200, matchCount);
    const winners = Array.from({ length: matches }, (_, seed) => playAgainstChance(difficulty, seed));
    return winners.filter((winner) => winner === 'bot').length / matches;
  };
  const [easy, medium, hard] = [share('easy'), share('medium'), share('hard')];
  if (process.env.LUDO_MATCHES) console.log({ easy, medium, hard });
  // In a run of 200 matches this asks for 120 wins.
  expect(hard).toBeGreaterThanOrEqual(0.6);
  expect(easy).toBeLessThan(hard);
  expect(medium).toBeGreaterThan(0.5);
});

describe('the best bot', () => {
  /** Progress of the token that the bot moves. */
  function decide(tokens: number[][], value: number): number | undefined {
    // Sets the phase and the dice directly, so that no roll is needed. A hard bot has carelessness
    // 0 and decides by its ratings alone.
    const laid = { ...lay(begin(2), tokens), phase: 'moving', diceValue: value } as const;
    const { payload } = ludo.botMove(laid, 'sara', 'hard', createRandom(1)) ?? {};
    const moves = getLudoMoves(laid, 'sara', value);
    // Translates the index in the payload into the progress where the token starts, which is what
    // the cases below name.
    return moves.find(({ tokenIndex }) => isDeepStrictEqual(payload, { tokenIndex }))?.from;
  }

  // Reza's progress is 20 squares ahead of sara's on a track of 40. His 36 is her 16, reached by
  // 12 + 4. His 3 is her 23, two behind her 25; at 30 she is seven ahead and out of reach of one
  // roll. With the last six, leaving the base is worth 14 steps and running on is worth 6.
  test.each<[string, tokens: number[][], value: number, moved: number]>([
    ['captures instead of running on', [[12, 30], [36]], 4, 12],
    ['flees from a token close behind', [[25, 10], [3]], 5, 25],
    ['brings a token home', [[38, 4], []], 3, 38],
    ['leaves the base with a six', [[8, -1, -1, -1], []], 6, -1],
  ])('%s', (_wish, tokens, value, moved) => {
    expect(decide(tokens, value)).toBe(moved);
  });
});
