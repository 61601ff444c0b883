import type { UserId } from '#rules/records/ids.ts';
import type { GameActionMessage, GameEvent, GameState, MatchReference } from '#rules/records/match.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import { botPauseMs } from '../games/botPause.ts';
import { GameFailure } from '../games/failure.ts';
import type { GameAction, Moment } from '../games/module.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import type { WorldEnding } from '../realtime/game.ts';
import { realtimeGames } from '../realtime/games.ts';
import { syncSimulation } from '../realtime/live.ts';
import { concludedState } from '../realtime/matchModule.ts';
import { Refusal } from '../refusal.ts';
import { isImpersonated, playsIn } from '../rooms/members.ts';
import { viewOf } from '../rooms/records.ts';
import type { Match } from '../store/rooms.ts';
import { withClocks } from './clocks.ts';
import { cancelFailedMatch, failureNotice } from './failure.ts';
import { finishMatch } from './finish.ts';
import { tellGate } from './gate.ts';

const rememberedActions = 50;

const momentOf = ({ now, random }: ServerContext): Moment => ({ now: now(), random });

/** The room's latest result, if it is that of this match. */
function finishOf({ store }: ServerContext, { matchId, roomId }: MatchReference) {
  const finish = store.rooms.get(roomId)?.lastFinish;
  return finish?.message.matchId === matchId ? finish : null;
}

/** The running match of this id; throws unless the user plays in it. */
function matchOrRefuse(context: ServerContext, userId: UserId, reference: MatchReference) {
  const match = context.store.matches.get(reference.matchId);
  // A move sent just before the match ended is refused like any other outdated one.
  if (!match && finishOf(context, reference)) throw new Refusal('Stale baseVersion', 409);
  if (!match) throw new Refusal('Active match not found', 404);
  if (match.roomId !== reference.roomId) throw new Refusal('Match does not belong to this room');
  if (!playsIn(match, userId)) throw new Refusal('You are not a player in this match', 403);
  return match;
}

/** The match with its next state and version. */
export function advance(
  { now }: ServerContext,
  match: Readonly<Match>,
  state: GameState,
  actionId?: string,
): Match {
  const actionIds = actionId ? [...match.actionIds, actionId].slice(-rememberedActions) : match.actionIds;
  return { ...match, state, actionIds, version: match.version + 1, changedAt: now() };
}

function tellState(context: ServerContext, match: Readonly<Match>, event: Omit<GameEvent, 'id'>) {
  const room = context.store.rooms.get(match.roomId);
  for (const { userId } of room?.members ?? []) {
    context.tellUser(userId, socketEvents.gameEvents, {
      roomId: match.roomId,
      matchId: match.id,
      gameSlug: match.slug,
      fromVersion: match.version - 1,
      toVersion: match.version,
      state: viewOf(match, userId),
      events: [{ ...event, id: `${match.id}:${match.version}` }],
      serverTime: context.now(),
    });
  }
}

/** Sends the stored state to every member and schedules what follows. `event` says what led to the state. */
export function announceState(context: ServerContext, match: Readonly<Match>, event: Omit<GameEvent, 'id'>) {
  try {
    tellState(context, match, event);
  } catch (error) {
    if (!(error instanceof GameFailure)) throw error;
    return context.alarms.runNow(match.id, () => cancelFailedMatch(context, match.id, error));
  }
  // The state is stored and sent: a later failure must not look like a refused move.
  proceedNow(context, match.id);
}

/** Does something with the stored match, which is cancelled when its game fails. Errors of the store are thrown. */
async function handle(
  context: ServerContext,
  matchId: string,
  work: (match: Readonly<Match>) => void | Promise<void>,
) {
  const match = context.store.matches.get(matchId);
  try {
    if (match) await work(match);
  } catch (error) {
    cancelFailedMatch(context, matchId, error);
  }
}

/** Schedules what follows from the stored state. A failure is logged and tried again like that of a timer. */
export function proceedNow(context: ServerContext, matchId: string) {
  context.alarms.runNow(matchId, () => handle(context, matchId, (match) => proceed(context, match)));
}

function commit(context: ServerContext, match: Match, event: Omit<GameEvent, 'id'>) {
  announceState(context, context.store.matches.put(match), event);
}

function play(
  context: ServerContext,
  match: Readonly<Match>,
  userId: UserId,
  action: GameAction,
  id?: string,
) {
  const state = gameModuleOrRefuse(match.slug).apply(match.state, userId, action, momentOf(context));
  commit(context, advance(context, match, state, id), { type: action.type, ...(id && { actionId: id }) });
}

/** Applies an action that a player sent. */
export function act(context: ServerContext, userId: UserId, message: GameActionMessage) {
  const { actionId, baseVersion, payload, type } = message;
  // Repeated because the answer was lost with the connection, while the match has ended.
  if (finishOf(context, message)?.actionIds?.includes(actionId)) return;
  const match = matchOrRefuse(context, userId, message);
  const module = gameModuleOrRefuse(match.slug);
  if (match.actionIds.includes(actionId)) return;
  if (baseVersion < match.version && !module.simultaneousActions?.includes(type)) {
    throw new Refusal('Stale baseVersion', 409);
  }
  if (module.ending(match.state)) throw new Refusal('Match is already finished', 409);
  if (match.gate) throw new Refusal('Match intro is still running', 409);
  try {
    play(context, match, userId, { type, payload }, actionId);
  } catch (error) {
    // The player could not know what has changed since, so that a second tap is no fault.
    throw error instanceof Refusal && baseVersion < match.version
      ? new Refusal('Stale baseVersion', 409)
      : error;
  }
}

/** Moves like a bot of this difficulty. False when it finds no move, or one that the game does not take any more. */
async function playLikeBot(
  context: ServerContext,
  { id, slug, state, version }: Readonly<Match>,
  userId: UserId,
  difficulty: BotDifficulty,
): Promise<boolean> {
  const action = await context.moveSearch.find({ slug, state, userId, difficulty });
  // Somebody may have moved or left since.
  const match = context.store.matches.get(id);
  if (match?.version !== version) return true;
  try {
    if (action) play(context, match, userId, action);
    return action !== null;
  } catch (error) {
    if (error instanceof GameFailure)
      console.error(`[matches] a bot's move of ${slug} has failed`, error.cause);
    else if (!(error instanceof Refusal)) throw error;
    return false;
  }
}

/** People who have left are replaced by a medium bot. */
const difficultyOf = ({ store }: ServerContext, userId: UserId) =>
  store.users.get(userId)?.bot?.difficulty ?? 'medium';

async function playForBot(context: ServerContext, match: Readonly<Match>, userId: UserId) {
  if (isImpersonated(context, userId)) return;
  if (await playLikeBot(context, match, userId, difficultyOf(context, userId))) return;
  // The clock of the turn moves for him; without one nobody ever would.
  if (gameModuleOrRefuse(match.slug).dueAt(match.state) === null) {
    throw new GameFailure(new Error(`A bot of ${match.slug} cannot move, and no clock runs`));
  }
}

/** Schedules the moves of bots, which also replace people who left a match that goes on. */
function scheduleBotMoves(context: ServerContext, match: Readonly<Match>) {
  const { alarms, now, random } = context;
  const module = gameModuleOrRefuse(match.slug);
  for (const { hasLeft, isBot, userUuid } of match.players) {
    const turnStartsAt = isBot || hasLeft ? module.botTurn(match.state, userUuid) : null;
    if (turnStartsAt === null) continue;
    const pauseMs = botPauseMs(module, match.state, userUuid, difficultyOf(context, userUuid), random);
    const moveAt = Math.max(now(), turnStartsAt) + pauseMs;
    const move = (current: Readonly<Match>) =>
      current.version === match.version ? playForBot(context, current, userUuid) : undefined;
    alarms.set(`${match.id}:${userUuid}`, moveAt, () => handle(context, match.id, move));
  }
}

/** Sets the timers that a state needs, or ends the match. */
function proceed(context: ServerContext, match: Readonly<Match>): void {
  const { alarms, now } = context;
  const { dueAt, ending } = gameModuleOrRefuse(match.slug);
  const continueAt = (time: number) =>
    alarms.set(match.id, time, () => handle(context, match.id, (current) => onAlarm(context, current)));
  const live = realtimeGames.get(match.slug);
  const end = ending(match.state);
  if (end?.shownUntil && end.shownUntil > now()) continueAt(end.shownUntil);
  else if (end) finishMatch(context, match, end);
  else if (match.gate && isLoaded(match, match.gate.readyIds)) beginPlay(context, match);
  else if (match.gate) continueAt(match.gate.deadlineAt);
  else if (live) syncSimulation(context, match, live, (running, end) => endSimulation(context, running, end));
  else {
    const next = Math.min(dueAt(match.state) ?? Infinity, match.endsAt ?? Infinity);
    if (next < Infinity) continueAt(next);
    scheduleBotMoves(context, match);
  }
}

/** The world of a real-time match has ended. `ending` is null when it failed: the match is then cancelled. */
function endSimulation(context: ServerContext, match: Readonly<Match>, ending: WorldEnding | null) {
  if (!ending) return finishMatch(context, match, null, failureNotice);
  commit(context, advance(context, match, concludedState(match.state, ending)), { type: 'match.ended' });
}

function onAlarm(context: ServerContext, match: Readonly<Match>): void | Promise<void> {
  if (match.gate) return beginPlay(context, match);
  if (gameModuleOrRefuse(match.slug).ending(match.state)) return proceed(context, match);
  return applyTimeout(context, match);
}

/** The match's time limit or a clock of its game has run out. */
async function applyTimeout(context: ServerContext, match: Readonly<Match>) {
  const { dueAt, latePlayer, onDue, onTimeLimit } = gameModuleOrRefuse(match.slug);
  const isTimeUp = match.endsAt !== null && match.endsAt <= (dueAt(match.state) ?? Infinity);
  const lateId = isTimeUp ? null : latePlayer?.(match.state);
  if (lateId && (await playLikeBot(context, match, lateId, 'easy'))) return;
  // Somebody may have left during the search.
  const current = context.store.matches.get(match.id) ?? match;
  const state = (isTimeUp ? onTimeLimit : onDue)(current.state, momentOf(context));
  commit(context, advance(context, current, state), { type: isTimeUp ? 'match.time_limit' : 'match.due' });
}

const isLoaded = ({ players }: Readonly<Match>, readyIds: UserId[]) =>
  players.every(({ hasLeft, isBot, userUuid }) => isBot || hasLeft || readyIds.includes(userUuid));

/**
 * The loading gate opens when everybody has loaded the game or its deadline has passed. Cancels the match when nobody
 * is connected.
 */
function beginPlay(context: ServerContext, match: Readonly<Match>) {
  const { members = [] } = context.store.rooms.get(match.roomId) ?? {};
  const isAnyoneHere = members.some(({ disconnectedUntil, isBot }) => !isBot && disconnectedUntil === null);
  if (!isAnyoneHere) return finishMatch(context, match, null);
  const begun = withClocks(context, match);
  commit(context, advance(context, begun, begun.state), { type: 'match.loading_complete' });
  tellGate(context, begun, 'started');
}

/** Marks a player as ready at the loading gate. */
export function passGate(context: ServerContext, userId: UserId, reference: MatchReference) {
  const match = context.store.matches.get(reference.matchId);
  const { gate } = match ?? {};
  if (!match || !gate || gate.readyIds.includes(userId) || !playsIn(match, userId)) return;
  const readyIds = [...gate.readyIds, userId];
  const passed = context.store.matches.put({ ...match, gate: { ...gate, readyIds } });
  tellGate(context, passed);
  proceedNow(context, passed.id);
}
