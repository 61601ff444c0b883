/*
 * Runs a football duel from the choice of formations to the third goal. `apply` checks an action
 * and passes it to `chooseFormation` or `shoot`; the second choice, or the end of the time for it,
 * leads through `startPlaying` to the kickoff. A shot is simulated in full at once, and its
 * outcome is stored together with the time at which clients will have replayed it. `turnStartedAt`
 * therefore often lies in the future, and shots before it are refused. What is not defined here
 * comes from `duel`.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import {
  type FootballLastShot,
  type FootballShotInput,
  type FootballSide,
  type FootballState,
  isKickoffAfter,
} from '#rules/football/football.ts';
import { createFootballKickoff, footballFormationIds } from '#rules/football/formations.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule, MatchSetup } from '../module.ts';
import {
  duel,
  finishByPoints,
  finishDuel,
  isoTime,
  plainPlayer,
  playerOnTurn,
  postponeTime,
  refuseOutOfTurn,
} from '../turns.ts';
import { chooseFootballShot } from './bot.ts';
import { playFootballShot } from './shot.ts';

const goalsToWin = 3;
/** Time between the choice of formations and the first kickoff. */
const kickoffDelayMs = 3000;
/** Time that clients need after the replay of a shot. */
const settleMs = 300;
/** The same after a goal or a foul, which they announce. */
const announceMs = 1700;

/**
 * `view` strips the extra field, and `ending` passes it on with the result.
 */
export interface State extends FootballState {
  /** End of the last replay, milliseconds since the epoch; null during the match. Not sent to clients. */
  shownUntil: number | null;
}

const formationShape = z.object({ formationId: z.enum(footballFormationIds) });
/** Far above the length of a direction, and small enough to be squared. */
const longestDirection = 1e6;
/**
 * A number such as 1e200 is finite, but its square is not, and the length of the direction would
 * become infinite. With this limit squares stay at 1e12 or below.
 */
const componentShape = z.number().min(-longestDirection).max(longestDirection);
/**
 * Unknown keys are dropped in parsing, so nothing else from a client gets into the stored shot.
 * Whether the disc exists is left to the simulation.
 */
const shotShape = z.object({
  discNum: z.int(),
  dirX: componentShape,
  dirY: componentShape,
  power: z.number().min(0).max(1),
});

/**
 * An id that is not among the players counts as home, so callers must check the player first where
 * it matters.
 */
const sideOf = ({ players }: FootballState, userId: UserId): FootballSide =>
  players.find(({ id }) => id === userId)?.side ?? 'home';

const playerOf = ({ players }: FootballState, side: FootballSide) =>
  players.find((player) => player.side === side)?.id ?? null;

const otherSide = (side: FootballSide): FootballSide => (side === 'home' ? 'away' : 'home');

/** Formations that a player has not chosen are the first of the list. */
const kickoffOf = ({ awayFormationId, homeFormationId }: FootballState) => {
  const [first = ''] = footballFormationIds;
  return createFootballKickoff(homeFormationId ?? first, awayFormationId ?? first);
};

/** Both players see the same pitch: the owner's, else that of the first player who chose one. */
function pitchOf({ ownerId, players }: MatchSetup): string | null {
  // An owner without a pitch of his own does not block the other player's; null means that nobody
  // has one.
  const owner = players.find(({ id }) => id === ownerId);
  return owner?.items.pitch ?? players.find(({ items }) => items.pitch)?.items.pitch ?? null;
}

/**
 * Serves both ways out of the choice, so one or both formations may still be null here. They are
 * filled with the same default that `kickoffOf` uses, which keeps the stored ids in line with the
 * discs on the pitch.
 */
function startPlaying(state: State, now: number): State {
  const [first = null] = footballFormationIds;
  const startsAt = isoTime(now + kickoffDelayMs);
  return {
    ...state,
    ...kickoffOf(state),
    phase: 'playing',
    homeFormationId: state.homeFormationId ?? first,
    awayFormationId: state.awayFormationId ?? first,
    currentTurnUserId: playerOf(state, 'home'),
    startsAt,
    turnStartedAt: startsAt,
  };
}

function chooseFormation(state: State, userId: UserId, payload: unknown, now: number): State {
  const choice = formationShape.safeParse(payload).data;
  if (!choice) throw new Refusal('Invalid game action');
  if (state.phase !== 'choosing_formation') throw new Refusal('Formation selection is closed');
  const field = sideOf(state, userId) === 'home' ? 'homeFormationId' : 'awayFormationId';
  // A choice is final; otherwise a player could change it after seeing the opponent's.
  if (state[field]) throw new Refusal('Formation already chosen');
  const chosen = { ...state, [field]: choice.formationId };
  // The first choice just waits in the state; the second starts the play in the same step.
  return chosen.homeFormationId && chosen.awayFormationId ? startPlaying(chosen, now) : chosen;
}

/** Null when the shot is impossible. */
function shoot(state: State, userId: UserId, input: FootballShotInput, now: number): State | null {
  const side = sideOf(state, userId);
  const played = playFootballShot(state, { ...input, side }, state.pitchItemId);
  if (!played) return null;
  const { ball, discs, durationMs, scoredSide } = played;
  // This reads the previous shot, before the new one replaces it. A kickoff into either goal is a
  // foul, own goals included.
  const isFoul = scoredSide !== null && isKickoffAfter(state.lastShot);
  // The start of the turn doubles as the shot's id, since the next turn begins later.
  const lastShot: FootballLastShot = {
    ...input,
    eventId: state.turnStartedAt ?? undefined,
    turnStartedAt: state.turnStartedAt,
    userId,
  };
  const replayEndsAt = now + durationMs;
  // Example: a shot at 10,000 with a replay of 2000 ms opens the next turn at 12,300, or at 13,700
  // when the ball went in.
  const nextTurn = {
    currentTurnUserId: playerOf(state, otherSide(side)),
    turnStartedAt: isoTime(replayEndsAt + (scoredSide ? announceMs : settleMs)),
  };
  // The goals stay as they were, the pitch is set up again and the other side gets the turn.
  if (isFoul)
    return { ...state, ...kickoffOf(state), ...nextTurn, lastShot: { ...lastShot, foul: 'kickoff_goal' } };
  if (!scoredSide) return { ...state, ...nextTurn, discs, ball, lastShot };

  const goals = { ...state.goals, [scoredSide]: state.goals[scoredSide] + 1 };
  const scored = { ...state, goals, lastShot: { ...lastShot, scoredSide } };
  if (goals[scoredSide] >= goalsToWin) {
    // The discs and the ball keep their final places so that the replay ends in the goal. There is
    // no next turn to carry the waiting time, so `shownUntil` does.
    const won = { ...scored, discs, ball, shownUntil: replayEndsAt };
    return finishDuel(won, playerOf(state, scoredSide));
  }
  // The side that conceded kicks off. After an own goal that is the shooter himself, so this must
  // come after `nextTurn`, which names his opponent.
  const kicksOff = playerOf(state, otherSide(scoredSide));
  return { ...scored, ...kickoffOf(state), ...nextTurn, currentTurnUserId: kicksOff };
}

/**
 * `duel` is spread first so that the definitions below replace its own.
 */
export const football: GameModule<State> = {
  ...duel,
  // The first player is home and so takes the first kickoff. The pitch already shows the default
  // formation while both choose.
  create(setup) {
    const [first = ''] = footballFormationIds;
    return {
      game: 'football',
      // Clients whistle when the status becomes "playing".
      status: 'loading',
      phase: 'choosing_formation',
      players: setup.players.map((player, index) => ({
        ...plainPlayer(player),
        side: index === 0 ? 'home' : 'away',
        discItemId: player.items.disc ?? null,
      })),
      ...createFootballKickoff(first, first),
      goals: { home: 0, away: 0 },
      lastShot: null,
      pendingShot: null,
      startsAt: null,
      pitchItemId: pitchOf(setup),
      homeFormationId: null,
      awayFormationId: null,
      currentTurnUserId: null,
      turnStartedAt: null,
      turnDurationSeconds: gameCatalogue.football.turn.durationSeconds ?? 0,
      matchWinnerUserId: null,
      shownUntil: null,
    };
  },
  // The clock for choosing formations starts here; `startsAt` stays null until the kickoff time is
  // known.
  begin: (state, startsAt) => ({ ...state, status: 'playing', turnStartedAt: isoTime(startsAt) }),
  apply(state, userId, { payload, type }, { now }) {
    // Choices are handled before the check of the turn, because nobody is on turn during this
    // phase.
    if (type === 'football:choose_formation') return chooseFormation(state, userId, payload, now);
    const input = shotShape.safeParse(payload).data;
    if (type !== 'football:shoot' || !input) throw new Refusal('Invalid game action');
    if (state.phase !== 'playing') throw new Refusal('Formation selection is still in progress');
    refuseOutOfTurn(state, userId);
    if (now < Date.parse(state.turnStartedAt ?? ''))
      throw new Refusal('Wait for the previous shot to finish');
    const shot = shoot(state, userId, input, now);
    if (!shot) throw new Refusal('Invalid game action');
    return shot;
  },
  simultaneousActions: ['football:choose_formation'],
  latePlayer: playerOnTurn,
  // A late choice falls back to defaults, and a late shot is played by the easy bot in the
  // player's name. If the bot finds no possible shot, the state comes back unchanged.
  onDue(state, { now, random }) {
    if (state.phase === 'choosing_formation') return startPlaying(state, now);
    const userId = state.currentTurnUserId ?? '';
    const input = chooseFootballShot(state, sideOf(state, userId), 'easy', random);
    return (input && shoot(state, userId, input, now)) ?? state;
  },
  onTimeLimit(state, { now }) {
    // The next turn would begin when the last shot has been shown.
    const shownUntil = Date.parse(state.turnStartedAt ?? '');
    return {
      ...finishByPoints(state, (userId) => state.goals[sideOf(state, userId)], 'time_limit'),
      shownUntil: shownUntil > now ? shownUntil : null,
    };
  },
  // The kickoff time must move along with the turn, or the two would disagree after a restart.
  postpone: (state, ms) => ({ ...duel.postpone(state, ms), startsAt: postponeTime(state.startsAt, ms) }),
  view({ shownUntil: _, ...state }): FootballState {
    return state;
  },
  ending(state) {
    const ending = duel.ending(state);
    return ending && state.shownUntil !== null ? { ...ending, shownUntil: state.shownUntil } : ending;
  },
  // While formations are chosen, both sides may act from the start of the phase, so `duel`, which
  // goes by turns, cannot answer. Null means that this bot has chosen or that the clock has not
  // started.
  botTurn(state, userId) {
    if (state.phase === 'playing') return duel.botTurn(state, userId);
    const chosen = sideOf(state, userId) === 'home' ? state.homeFormationId : state.awayFormationId;
    return chosen || !state.turnStartedAt ? null : Date.parse(state.turnStartedAt);
  },
  botMove(state, userId, difficulty, random) {
    if (state.phase === 'choosing_formation') {
      // `random()` stays below 1, so the index stays within the list.
      const formationId = footballFormationIds[Math.floor(random() * footballFormationIds.length)];
      return { type: 'football:choose_formation', payload: { formationId } };
    }
    const shot = chooseFootballShot(state, sideOf(state, userId), difficulty, random);
    return shot && { type: 'football:shoot', payload: shot };
  },
};
