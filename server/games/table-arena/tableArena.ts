/*
 * Runs the match as a chain of new states; methods return a changed copy and leave the old state
 * alone. A state is created with a loaded gun but no times, and `begin` opens the first turn. From
 * there a player's action or an expired deadline leads to `shoot`, which either finishes the match
 * or hands over to `nextTurn`, where the next start time is set and an empty gun is loaded again.
 * Waiting is expressed by times in the state, which the checks compare with the given moment. The
 * order of the shells stays in the server state and is removed in `view`.
 */
import { z } from 'zod';
import { gameCatalogue } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaSeat, TableArenaState } from '#rules/table-arena/state.ts';
import { tableArenaPickupMs, tableArenaShotDurationMs } from '#rules/table-arena/timing.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule, Moment } from '../module.ts';
import { duel, isoTime, plainPlayer, postponeTime, refuseOutOfTurn } from '../turns.ts';
import { chooseTableAction } from './bot.ts';
import { playItem } from './items.ts';
import { loadGun, type ServerState } from './load.ts';
import { finishIfDecided, idsAfter, livingIds, nextTurn } from './turns.ts';

const startingLives = 3;
/** Phones may be this much ahead of the server. */
const clockSlackMs = 150;

/** In the order of turns. */
const seatsByCount: Record<number, readonly TableArenaSeat[]> = {
  2: ['south', 'north'],
  3: ['south', 'east', 'west'],
  4: ['south', 'east', 'north', 'west'],
};

/**
 * Payloads come from clients, so both shapes are read with `safeParse`: a malformed one gives no
 * data, and `apply` turns that into a refusal.
 */
const shotShape = z.object({ targetUserId: z.string() });
const itemShape = z.object({ itemId: z.string() });

/**
 * A missing time counts as 0, long past, so it never holds anything back and drops out of a
 * `Math.max`.
 */
const timeOf = (time: string | null | undefined) => (time ? Date.parse(time) : 0);
const peekEndsAt = ({ lastItemUse }: ServerState) => timeOf(lastItemUse?.presentationEndsAt);

/** Refuses a pickup or an item outside the time for it. */
function refuseUnlessPreparing(state: ServerState, now: number) {
  // The time to prepare opens before the turn starts. After a shot, `nextTurn` adds the same
  // pickup time to the start, so the two cancel out and the player may act as soon as the
  // animation and the firing window are over.
  const opensAt = timeOf(state.turnStartedAt) - tableArenaPickupMs;
  // With an opening at 3000, a request at 2850 just passes, since 2850 + 150 is not below 3000. A
  // gun in hand also ends the preparing, so items must be used before the pickup.
  if (now + clockSlackMs < Math.max(opensAt, peekEndsAt(state)) || state.gunPickedUp) {
    throw new Refusal('Wait for the current shot to finish');
  }
}

/**
 * The turn's start is left as it is, so lifting the gun does not restart the clock of the turn.
 */
const pickUp = (state: ServerState, now: number): ServerState => ({
  ...state,
  gunPickedUp: true,
  gunPickupEndsAt: isoTime(now + tableArenaPickupMs),
});

function hit(state: ServerState, targetId: UserId): ServerState {
  const players = state.players.map((player) => {
    if (player.id !== targetId) return player;
    const lives = player.lives - 1;
    return { ...player, lives, isAlive: lives > 0 };
  });
  // A player is out with his last life, when `lives` goes from 1 to 0. He is then appended to
  // `eliminatedIds`, whose order `standings` relies on, and loses his pending skip, which
  // `passTurn` would never reach because it walks through living players only.
  const isOut = players.some(({ id, isAlive }) => id === targetId && !isAlive);
  return {
    ...state,
    players,
    eliminatedIds: isOut ? [...state.eliminatedIds, targetId] : state.eliminatedIds,
    pendingSkipPlayerIds: state.pendingSkipPlayerIds.filter((id) => id !== targetId || !isOut),
  };
}

/**
 * Fires the first shell and settles what follows. Times, turn and target are not checked here:
 * `shootByChoice` does that for a player's move, and `onDue` picks from living opponents.
 */
function shoot(state: ServerState, shooterUserId: UserId, targetUserId: UserId, moment: Moment): ServerState {
  const [shell, ...shells] = state.shells;
  if (!shell) throw new Refusal('Chamber is empty');
  const lastShot = {
    sequence: (state.lastShot?.sequence ?? 0) + 1,
    round: state.currentRound,
    shooterUserId,
    targetUserId,
    shell,
  };
  const extraShotsRemaining = Math.max(0, state.extraShotsRemaining - 1);
  const fired: ServerState = {
    ...(shell === 'live' ? hit(state, targetUserId) : state),
    shells,
    shellsRemaining: shells.length,
    extraShotsRemaining,
    known: null,
    lastShot,
  };
  // This has to come before `nextTurn`, which would otherwise give a turn, and perhaps a new load,
  // to the winner.
  const finished = finishIfDecided(fired);
  if (finished) return finished;
  const isAlive = fired.players.some((player) => player.id === shooterUserId && player.isAlive);
  const isLucky = shell === 'blank' && shooterUserId === targetUserId;
  // With two extra shots, the first leaves 1 and the player goes on, and the second leaves 0 and
  // the turn passes. A player who shot himself dead loses the rest of them.
  const isSamePlayer = isAlive && (isLucky || extraShotsRemaining > 0);
  return nextTurn(fired, isSamePlayer, tableArenaShotDurationMs(lastShot), moment);
}

function shootByChoice(
  state: ServerState,
  userId: UserId,
  targetUserId: UserId,
  moment: Moment,
): ServerState {
  const now = moment.now + clockSlackMs;
  const target = state.players.find(({ id }) => id === targetUserId);
  if (!target) throw new Refusal('Player not found in match');
  if (!target.isAlive) throw new Refusal('Target is not alive');
  // After a blank at oneself the gun stays in hand while the start moves behind the animation, so
  // `gunPickedUp` tells which of the two waits applies.
  if (now < timeOf(state.turnStartedAt)) {
    throw new Refusal(
      state.gunPickedUp ? 'Wait for the follow-up shot' : 'Wait for the current shot to finish',
    );
  }
  // On a follow-up shot the old pickup time has already passed, so no second pickup is needed.
  if (!state.gunPickedUp || now < timeOf(state.gunPickupEndsAt)) {
    throw new Refusal('Wait for the gun to be picked up');
  }
  // The plain `moment` goes on, without the slack, so the next times are counted from the server's
  // clock.
  return shoot(state, userId, targetUserId, moment);
}

/** Living players by lives, then the others; the last one to fall comes first. */
function standings({ eliminatedIds, players }: ServerState) {
  // `filter` has made a new array, so sorting it does not disturb the order of turns in `players`.
  const living = players.filter(({ isAlive }) => isAlive).sort((a, b) => b.lives - a.lives);
  // Everybody with the highest number of lives leads: with 3, 3 and 1 lives there are two leaders
  // and one other.
  const leaders = living.filter(({ lives }) => lives === living[0]?.lives).map(({ id }) => id);
  const others = living.slice(leaders.length).map(({ id }) => id);
  return { leaders, others: [...others, ...[...eliminatedIds].reverse()] };
}

export const tableArena: GameModule<ServerState> = {
  create({ players, random }) {
    const seats = seatsByCount[players.length] ?? [];
    // Everything is empty here until `loadGun` fills it. The first player is drawn now and not in
    // `begin`, so that `leave` can replace him if he goes before the start.
    const empty: ServerState = {
      game: 'table_arena',
      status: 'playing',
      currentRound: 0,
      startingLives,
      players: players.map((player, place) => ({
        ...plainPlayer(player),
        seat: seats[place] ?? 'south',
        lives: startingLives,
        isAlive: true,
        skinItemId: player.skinItemId,
        items: [],
      })),
      currentTurnUserId: null,
      turnStartedAt: null,
      turnDurationSeconds: gameCatalogue.table_arena.turn.durationSeconds ?? 0,
      gunPickedUp: false,
      gunPickupEndsAt: null,
      loadRevealEndsAt: null,
      liveCount: 0,
      shellsRemaining: 0,
      extraShotsRemaining: 0,
      lastShot: null,
      lastItemUse: null,
      pendingSkipPlayerIds: [],
      matchWinnerUserId: null,
      endedBy: null,
      shells: [],
      known: null,
      eliminatedIds: [],
      firstTurnUserId: players[Math.floor(random() * players.length)]?.id ?? '',
      playedIds: [],
      dealtItems: 0,
      firesAt: null,
    };
    return loadGun(empty, random);
  },
  begin: (state, startsAt) => ({
    ...state,
    currentTurnUserId: state.firstTurnUserId,
    playedIds: [state.firstTurnUserId],
    turnStartedAt: isoTime(startsAt),
    loadRevealEndsAt: isoTime(startsAt),
  }),
  apply(state, userId, { payload, type }, moment) {
    const targetUserId = type === 'table_arena:shoot' && shotShape.safeParse(payload).data?.targetUserId;
    const itemId = type === 'table_arena:use_item' && itemShape.safeParse(payload).data?.itemId;
    // An unknown type and a malformed payload end up here alike, since both leave the target and
    // the item without a value.
    if (type !== 'table_arena:pickup' && !targetUserId && !itemId) throw new Refusal('Invalid game action');
    if (state.players.some(({ id, isAlive }) => id === userId && !isAlive)) {
      throw new Refusal(itemId ? 'Player is not alive' : 'Shooter is not alive');
    }
    refuseOutOfTurn(state, userId);
    if (targetUserId) return shootByChoice(state, userId, targetUserId, moment);
    // Shots have left the method by now, so this time check holds for pickups and items alone.
    refuseUnlessPreparing(state, moment.now);
    return itemId ? playItem(state, userId, itemId, moment) : pickUp(state, moment.now);
  },
  dueAt(state) {
    // A set `firesAt` means that the gun was lifted for a player who ran out of time, and the shot
    // follows then, whatever the turn's own end is.
    if (state.firesAt !== null) return state.firesAt;
    const turnEndsAt = duel.dueAt(state);
    // The turn does not end in the middle of a look at the shell or a pickup: a player who lifts
    // the gun in the last moment keeps it until the pickup is over.
    return turnEndsAt && Math.max(turnEndsAt, peekEndsAt(state), timeOf(state.gunPickupEndsAt));
  },
  onDue(state, moment) {
    // Lifts the gun first and fires on the next call, so the pickup can be seen. If the player had
    // already lifted it himself, the shot comes at once.
    if (!state.gunPickedUp) {
      return { ...pickUp(state, moment.now), firesAt: moment.now + tableArenaPickupMs };
    }
    const userId = state.currentTurnUserId ?? '';
    const opponents = state.players.filter(({ id, isAlive }) => isAlive && id !== userId);
    const target = opponents[Math.floor(moment.random() * opponents.length)];
    return target ? shoot(state, userId, target.id, moment) : state;
  },
  onTimeLimit(state) {
    // A tie has no single winner, so `matchWinnerUserId` stays null, while `ending` still counts
    // all the leaders as winners.
    const { leaders } = standings(state);
    return {
      ...state,
      status: 'finished',
      currentTurnUserId: null,
      matchWinnerUserId: leaders.length === 1 ? (leaders[0] ?? null) : null,
      endedBy: 'time_limit',
    };
  },
  isOut: (state, userId) => !livingIds(state).includes(userId),
  leave(state, userId, moment) {
    const leaver = state.players.find(({ id }) => id === userId);
    // Somebody who is already out, or has no seat, changes nothing; otherwise he could be entered
    // in `eliminatedIds` twice.
    if (!leaver?.isAlive) return state;
    const left: ServerState = {
      ...state,
      players: state.players.map((player) =>
        player === leaver ? { ...player, lives: 0, isAlive: false, items: [] } : player,
      ),
      eliminatedIds: [...state.eliminatedIds, userId],
      pendingSkipPlayerIds: state.pendingSkipPlayerIds.filter((id) => id !== userId),
      // Players may leave before the first turn.
      firstTurnUserId:
        state.firstTurnUserId === userId ? (idsAfter(state, userId)[0] ?? '') : state.firstTurnUserId,
    };
    const finished = finishIfDecided(left);
    if (finished) return finished;
    if (state.currentTurnUserId !== userId) return left;
    // There is no shot to show, hence 0. The leaver keeps his place in `players`, which is how
    // `idsAfter` finds who follows him.
    const next = nextTurn(left, false, 0, moment);
    // The others have not seen the new load yet.
    const isLoadNew = timeOf(state.loadRevealEndsAt) > moment.now;
    // `nextTurn` clears the reveal while shells are left, so it is put back here and runs until
    // the new start.
    return isLoadNew ? { ...next, loadRevealEndsAt: next.turnStartedAt } : next;
  },
  postpone(state, ms) {
    const { firesAt, gunPickupEndsAt, lastItemUse, loadRevealEndsAt } = state;
    const presentationEndsAt = postponeTime(lastItemUse?.presentationEndsAt ?? null, ms);
    // All the times must move by the same amount, or their order would break. `firesAt` is a
    // number and is simply added to, and null stays null.
    return {
      ...duel.postpone(state, ms),
      gunPickupEndsAt: postponeTime(gunPickupEndsAt, ms),
      loadRevealEndsAt: postponeTime(loadRevealEndsAt, ms),
      lastItemUse: lastItemUse && { ...lastItemUse, ...(presentationEndsAt && { presentationEndsAt }) },
      firesAt: firesAt && firesAt + ms,
    };
  },
  view(state, viewerId): TableArenaState {
    // Whatever is not named here reaches the clients. A new field that only the server may know
    // has to be added to this list; the return type does not catch an omission.
    const { dealtItems, eliminatedIds, firesAt, firstTurnUserId, known, playedIds, shells, ...seen } = state;
    if (!seen.lastItemUse || seen.lastItemUse.playerId === viewerId) return seen;
    // The others still learn that the item was used and how long that takes, but not which shell
    // was seen.
    const { peekedShell, ...lastItemUse } = seen.lastItemUse;
    return { ...seen, lastItemUse };
  },
  ending(state) {
    if (state.status !== 'finished') return null;
    const { leaders, others } = standings(state);
    return { winners: leaders, losers: others };
  },
  botTurn(state, userId) {
    if (state.currentTurnUserId !== userId || state.firesAt !== null) return null;
    const { gunPickedUp, gunPickupEndsAt, turnStartedAt } = state;
    if (!turnStartedAt) return null;
    // With the gun in hand both times count: after a blank at oneself the start is later than the
    // pickup's end.
    return Math.max(timeOf(turnStartedAt), gunPickedUp ? timeOf(gunPickupEndsAt) : peekEndsAt(state));
  },
  botMove: chooseTableAction,
};
