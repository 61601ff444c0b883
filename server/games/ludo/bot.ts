import {
  countLudoTokensHome,
  getLudoMoves,
  isAtLudoBase,
  isInLudoHome,
  type LudoMove,
  type LudoPlayer,
  type LudoState,
  ludoDiceMax,
  ludoEntrySquare,
  ludoTokensPerPlayer,
  ludoTrackLength,
  ludoTrackSquare,
  moveLudoTokens,
} from '#rules/ludo/ludo.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';

interface Skill {
  /** Probability of a random move. */
  carelessness: number;
  /** Weight of threats, from 0 to 1. */
  caution: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { carelessness: 0.55, caution: 0 },
  medium: { carelessness: 0.2, caution: 0.5 },
  hard: { carelessness: 0, caution: 1 },
};

/** Values in steps. */
const worth = { outOfBase: 14, home: 12, won: 1000 };
/** Weight of a possible capture compared with a certain one. */
const chanceWorth = 0.35;

const worthOfToken = (progress: number) => {
  if (isAtLudoBase(progress)) return 0;
  return worth.outOfBase + progress + (isInLudoHome(progress) ? worth.home : 0);
};

/** Probability that this player's next roll can capture a token on the square. */
function chanceToHit({ colorIndex, tokens }: LudoPlayer, square: number): number {
  const rolls = new Set<number>();
  for (const { progress } of tokens) {
    if (isAtLudoBase(progress)) {
      if (ludoEntrySquare(colorIndex) === square) rolls.add(ludoDiceMax);
      continue;
    }
    const from = ludoTrackSquare(colorIndex, progress);
    const distance = from === null ? 0 : (square - from + ludoTrackLength) % ludoTrackLength;
    // After a full round the token enters its home column and can't capture.
    if (distance >= 1 && distance <= ludoDiceMax && progress + distance < ludoTrackLength)
      rolls.add(distance);
  }
  return rolls.size / ludoDiceMax;
}

/** Expected loss by the opponents' next rolls, in steps. */
function dangerOf({ colorIndex, tokens }: LudoPlayer, opponents: LudoPlayer[]): number {
  return tokens.reduce((sum, { progress }) => {
    const square = ludoTrackSquare(colorIndex, progress);
    if (square === null) return sum;
    const spared = opponents.reduce((chance, opponent) => chance * (1 - chanceToHit(opponent, square)), 1);
    return sum + (1 - spared) * worthOfToken(progress);
  }, 0);
}

/** Value of a position for the user who has just moved. */
function rate(players: LudoPlayer[], userId: UserId, caution: number): number {
  const self = players.find(({ id }) => id === userId);
  if (!self) return 0;
  if (countLudoTokensHome(self) === ludoTokensPerPlayer) return worth.won;
  const opponents = players.filter(({ id }) => id !== userId);
  const stepsOf = ({ tokens }: LudoPlayer) =>
    tokens.reduce((sum, { progress }) => sum + worthOfToken(progress), 0);
  const lead = stepsOf(self) - opponents.reduce((sum, opponent) => sum + stepsOf(opponent), 0);
  const chances = opponents.reduce((sum, opponent) => sum + dangerOf(opponent, [self]), 0);
  return lead + caution * (chanceWorth * chances - dangerOf(self, opponents));
}

/** Chooses the move with the best resulting position. */
export function chooseLudoMove(
  state: LudoState,
  userId: UserId,
  difficulty: BotDifficulty,
  random: Random,
): LudoMove | null {
  const moves = getLudoMoves(state, userId, state.diceValue);
  const { carelessness, caution } = skills[difficulty];
  if (random() < carelessness) return moves[Math.floor(random() * moves.length)] ?? null;
  const rated = moves.map((move) => ({
    move,
    value: rate(moveLudoTokens(state.players, userId, move), userId, caution),
  }));
  return rated.sort((a, b) => b.value - a.value)[0]?.move ?? null;
}
