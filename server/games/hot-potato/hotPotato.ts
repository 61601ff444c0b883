/*
 * Runs a game in which a bomb with a burning fuse is thrown from player to player and takes
 * whoever holds it at the end. The functions make a new state from the old one and leave the old
 * one as it was. Throws change the holder but not the fuse; an explosion removes the holder, then
 * either ends the match or gives the bomb to somebody else with a new fuse. Holder and turn move
 * together through `give`, and `finishIfDecided` is asked after a removal, before a new holder is
 * drawn.
 */
import { z } from 'zod';
import { type HotPotatoState, throwTravelMs } from '#rules/hot-potato/state.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { characterPlayer } from '../../realtime/characterPlayers.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule, Moment } from '../module.ts';
import { duel, isoTime, refuseOutOfTurn } from '../turns.ts';

const shortestFuseSeconds = 12;
const longestFuseSeconds = 22;
/**
 * Goes to the pages as `beepPanicSeconds` and also decides when bots begin to hurry, so both
 * follow the same limit.
 */
const panicSeconds = 5;
/** How long bots hold a bomb that beeps fast, in milliseconds. Its flight alone takes 500. */
const hurryMs: Record<BotDifficulty, { least: number; most: number }> = {
  easy: { least: 900, most: 1900 },
  medium: { least: 800, most: 1400 },
  hard: { least: 750, most: 1100 },
};
/** Between an explosion and the next fuse. */
const explosionMs = 3000;

/** `passSequence`: of the state on which the throw was made; older pages do not send it. */
const throwShape = z.object({ passSequence: z.int().optional() });

/**
 * The fields added here stay on the server: `view` takes them out by name, so a further private
 * field must be listed there too.
 */
export interface State extends HotPotatoState {
  /**
   * Drawn in `create` and used by `begin`; if he leaves before that, `leave` names another.
   */
  firstHolderId: UserId;
  /** In the order in which they left the game. */
  eliminatedIds: UserId[];
  /** Since when the holder has the bomb, milliseconds since the epoch. */
  heldSince: number;
}

const pick = <Value>(values: readonly Value[], random: Random): Value | undefined =>
  values[Math.floor(random() * values.length)];

/**
 * Both limits can be drawn. There are 11 values, and a random 0.5 gives 12 + floor(5.5) = 17
 * seconds.
 */
const fuseSeconds = (random: Random) =>
  shortestFuseSeconds + Math.floor(random() * (longestFuseSeconds - shortestFuseSeconds + 1));

const livingIds = ({ players }: State) => players.filter(({ isAlive }) => isAlive).map(({ id }) => id);

/**
 * Has a meaning only after `begin`. `dueAt` tests for null first, and the other callers get here
 * only for the bomb's holder, who does not exist earlier.
 */
const fuseStart = ({ turnStartedAt }: State) => Date.parse(turnStartedAt ?? '');
const fuseEnd = (state: State) => fuseStart(state) + state.turnDurationSeconds * 1000;

/**
 * Holder and turn must name the same player, since `apply` checks both. The fuse is left alone.
 */
const give = (state: State, userId: UserId | null, heldSince: number): State => ({
  ...state,
  bombHolderUserId: userId,
  currentTurnUserId: userId,
  heldSince,
});

/**
 * The player stays in the list, marked as dead. Call it only for somebody alive, or he would be
 * listed twice among the eliminated. A bomb he holds is not moved; that is up to the caller.
 */
const remove = (state: State, userId: UserId): State => ({
  ...state,
  players: state.players.map((player) => (player.id === userId ? { ...player, isAlive: false } : player)),
  eliminatedIds: [...state.eliminatedIds, userId],
});

/** The state after the match's end when at most one player is alive. */
function finishIfDecided(state: State): State | null {
  const living = livingIds(state);
  if (living.length > 1) return null;
  // Null when nobody is left, so a match can end without a winner.
  const [winnerId = null] = living;
  return {
    ...give(state, null, 0),
    status: 'finished',
    matchWinnerUserId: winnerId,
    endedBy: 'last_standing',
  };
}

function throwBomb(state: State, userId: UserId, { now, random }: Moment): State {
  const others = livingIds(state).filter((id) => id !== userId);
  // Only a bomb that came by throw has a previous holder. When ann threw to bob and cem also
  // lives, bob can only throw to cem; with ann and bob alone it goes back to ann.
  const previous = state.lastTransfer?.toUserId === userId ? state.lastTransfer.fromUserId : null;
  // The bomb does not go straight back while there is anybody else.
  const receiver = pick(others.length > 1 ? others.filter((id) => id !== previous) : others, random);
  if (!receiver) throw new Refusal('No other alive players to throw to');
  const passSequence = state.passSequence + 1;
  return {
    ...give(state, receiver, now),
    passSequence,
    lastTransfer: { fromUserId: userId, toUserId: receiver, passSequence },
    // Phones that join later would replay it.
    lastExplosion: null,
  };
}

function explode(state: State, { now, random }: Moment): State {
  const victim = state.bombHolderUserId;
  if (!victim) return state;
  const exploded = {
    ...remove(state, victim),
    lastExplosion: { round: state.currentRound, userId: victim, at: isoTime(now) },
  };
  // Must come before the next holder is drawn: with one player left there is nobody to go on
  // against.
  const finished = finishIfDecided(exploded);
  if (finished) return finished;
  // The new holder has the bomb at once, but his fuse starts only after the pause, and `apply`
  // refuses throws until then.
  const startsAt = now + explosionMs;
  return {
    ...give(exploded, pick(livingIds(exploded), random) ?? null, startsAt),
    currentRound: state.currentRound + 1,
    turnStartedAt: isoTime(startsAt),
    turnDurationSeconds: fuseSeconds(random),
  };
}

export const hotPotato: GameModule<State> = {
  create: ({ players, random }) => ({
    game: 'hot_potato',
    status: 'playing',
    currentRound: 1,
    players: players.map((player) => ({ ...characterPlayer(player), isAlive: true })),
    bombHolderUserId: null,
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: fuseSeconds(random),
    passSequence: 0,
    lastTransfer: null,
    lastExplosion: null,
    beepPanicSeconds: panicSeconds,
    matchWinnerUserId: null,
    endedBy: null,
    firstHolderId: pick(players, random)?.id ?? '',
    eliminatedIds: [],
    heldSince: 0,
  }),
  begin: (state, startsAt) => ({
    ...give(state, state.firstHolderId, startsAt),
    turnStartedAt: isoTime(startsAt),
  }),
  apply(state, userId, { payload, type }, moment) {
    if (type !== 'hot_potato:throw') throw new Refusal('Invalid game action');
    // Comes before the question of possession, so that somebody who has just exploded hears the
    // real reason.
    if (state.players.some(({ id, isAlive }) => id === userId && !isAlive)) {
      throw new Refusal('Holder is not alive');
    }
    // The bomb may have come back since a throw that was held up on its way.
    const { passSequence = state.passSequence } = throwShape.safeParse(payload).data ?? {};
    const holdsIt = state.bombHolderUserId === userId && passSequence === state.passSequence;
    if (!holdsIt) throw new Refusal('You do not hold the bomb');
    refuseOutOfTurn(state, userId);
    if (moment.now < fuseStart(state)) throw new Refusal('Match intro is still running');
    // The same limit as in `dueAt`: a throw may arrive up to `throwTravelMs` after the fuse's end,
    // and the explosion waits as long.
    if (moment.now > fuseEnd(state) + throwTravelMs) throw new Refusal('Bomb fuse has already expired');
    return throwBomb(state, userId, moment);
  },
  // Somebody may leave while the bomb is on its way.
  simultaneousActions: ['hot_potato:throw'],
  dueAt: (state) => (state.turnStartedAt === null ? null : fuseEnd(state) + throwTravelMs),
  onDue: explode,
  onTimeLimit(state, moment) {
    let last = state;
    while (last.status === 'playing') last = explode(last, moment);
    return last;
  },
  isOut: (state, userId) => !livingIds(state).includes(userId),
  leave(state, userId, { now, random }) {
    // Somebody who is out already must not be removed a second time.
    if (!livingIds(state).includes(userId)) return state;
    const left = remove(state, userId);
    const finished = finishIfDecided(left);
    if (finished) return finished;
    const heir = pick(livingIds(left), random) ?? '';
    // The heir gets the bomb with what is left of the fuse. `lastTransfer` stays as it was, as
    // this was no throw.
    if (state.bombHolderUserId === userId) return give(left, heir, now);
    // While the match is loading nobody has the bomb yet.
    return state.firstHolderId === userId ? { ...left, firstHolderId: heir } : left;
  },
  // `heldSince` has to move along with the fuse, or bots would seem to have held the bomb for
  // longer than they did.
  postpone: (state, ms) => ({ ...duel.postpone(state, ms), heldSince: state.heldSince + ms }),
  view({ eliminatedIds, firstHolderId, heldSince, ...seen }): HotPotatoState {
    return seen;
  },
  ending(state) {
    if (state.status !== 'finished') return null;
    // Copied first, because `reverse` would change the list inside the state.
    return { winners: livingIds(state), losers: [...state.eliminatedIds].reverse() };
  },
  // The bomb can be handed over before its fuse starts, in the pause after an explosion; a bot's
  // turn then counts from the start of the fuse.
  botTurn: (state, userId) =>
    state.bombHolderUserId === userId ? Math.max(state.heldSince, fuseStart(state)) : null,
  botPause(state, _userId, difficulty) {
    // What was left when the bot got the bomb, not what is left now. Got 3 seconds before the end,
    // 3000 is below 5000 and he hurries; null leaves the pause to the general rule.
    const remainingMs = fuseEnd(state) - Math.max(state.heldSince, fuseStart(state));
    return remainingMs < panicSeconds * 1000 ? hurryMs[difficulty] : null;
  },
  botMove: () => ({ type: 'hot_potato:throw', payload: {} }),
};
