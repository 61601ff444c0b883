import { getGameDefinition } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type {
  GameActionMessage,
  GameEvent,
  GameState,
  LoadingGate,
  MatchReference,
} from '#rules/records/match.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import type { GameAction, Moment } from '../games/module.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import type { WorldEnding } from '../realtime/game.ts';
import { realtimeGames } from '../realtime/games.ts';
import { syncSimulation } from '../realtime/live.ts';
import { concludedState } from '../realtime/matchModule.ts';
import { Refusal } from '../refusal.ts';
import { isImpersonated, playsIn } from '../rooms/members.ts';
import { viewOf } from '../rooms/records.ts';
import { tellMembers } from '../rooms/tell.ts';
import { botThinkingMs } from '../rooms/timing.ts';
import type { Match } from '../store/rooms.ts';
import { finishMatch } from './finish.ts';

const rememberedActions = 50;

const momentOf = ({ now, random }: ServerContext): Moment => ({ now: now(), random });

/** The running match of this id; throws unless the user plays in it. */
function matchOrRefuse({ store }: ServerContext, userId: UserId, { matchId, roomId }: MatchReference) {
  const match = store.matches.get(matchId);
  // A move sent just before the match ended is refused like any other outdated one.
  if (!match && store.rooms.get(roomId)?.lastFinish?.message.matchId === matchId) {
    throw new Refusal('Stale baseVersion', 409);
  }
  if (!match) throw new Refusal('Active match not found', 404);
  if (match.roomId !== roomId) throw new Refusal('Match does not belong to this room');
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

/** Sends the stored state to every member and schedules what follows. `event` says what led to the state. */
export function announceState(context: ServerContext, match: Readonly<Match>, event: Omit<GameEvent, 'id'>) {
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
  // The state is stored and sent: a later failure must not look like a refused move.
  proceedNow(context, match.id);
}

/** Schedules what follows from the stored state. A failure is logged like that of a timer. */
export function proceedNow(context: ServerContext, matchId: string) {
  context.alarms.runNow(matchId, () => {
    const current = context.store.matches.get(matchId);
    if (current) proceed(context, current);
  });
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

async function playForBot(context: ServerContext, { id, version }: Readonly<Match>, userId: UserId) {
  const { store, moveSearch } = context;
  const match = store.matches.get(id);
  if (match?.version !== version || isImpersonated(context, userId)) return;
  const difficulty = store.users.get(userId)?.bot?.difficulty ?? 'medium';
  const action = await moveSearch.find({ slug: match.slug, state: match.state, userId, difficulty });
  // Somebody may have left since.
  const current = store.matches.get(id);
  if (action && current?.version === version) play(context, current, userId, action);
}

/** Schedules the moves of bots, which also replace people who left a match that goes on. */
function scheduleBotMoves(context: ServerContext, match: Readonly<Match>) {
  const { alarms, now, random } = context;
  const { botTurn } = gameModuleOrRefuse(match.slug);
  for (const { hasLeft, isBot, userUuid } of match.players) {
    const turnStartsAt = isBot || hasLeft ? botTurn(match.state, userUuid) : null;
    if (turnStartsAt === null) continue;
    const thinkingMs = botThinkingMs.least + random() * (botThinkingMs.most - botThinkingMs.least);
    const moveAt = Math.max(now(), turnStartsAt) + thinkingMs;
    alarms.set(`${match.id}:${userUuid}`, moveAt, () => playForBot(context, match, userUuid));
  }
}

/** Sets the timers that a state needs, or ends the match. Also resumes a match after a restart. */
export function proceed(context: ServerContext, match: Readonly<Match>): void {
  const { alarms, now } = context;
  const { dueAt, ending } = gameModuleOrRefuse(match.slug);
  const continueAt = (time: number) => alarms.set(match.id, time, () => onAlarm(context, match.id));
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
  if (!ending) return finishMatch(context, match, null);
  commit(context, advance(context, match, concludedState(match.state, ending)), { type: 'match.ended' });
}

function onAlarm(context: ServerContext, matchId: string): void {
  const match = context.store.matches.get(matchId);
  if (match?.gate) beginPlay(context, match);
  else if (match && gameModuleOrRefuse(match.slug).ending(match.state)) proceed(context, match);
  else if (match) applyTimeout(context, match);
}

/** The match's time limit or a clock of its game has run out. */
function applyTimeout(context: ServerContext, match: Readonly<Match>) {
  const { dueAt, onDue, onTimeLimit } = gameModuleOrRefuse(match.slug);
  const isTimeUp = match.endsAt !== null && match.endsAt <= (dueAt(match.state) ?? Infinity);
  const state = (isTimeUp ? onTimeLimit : onDue)(match.state, momentOf(context));
  commit(context, advance(context, match, state), { type: isTimeUp ? 'match.time_limit' : 'match.due' });
}

/** Starts the game's clocks, which run from the end of the intro. */
export function withClocks({ now }: ServerContext, match: Readonly<Match>): Match {
  const { introMs = 0, matchTimeLimitSeconds = null } = getGameDefinition(match.slug) ?? {};
  const startsAt = now() + introMs;
  return {
    ...match,
    state: gameModuleOrRefuse(match.slug).begin(match.state, startsAt),
    gate: null,
    endsAt: matchTimeLimitSeconds && startsAt + matchTimeLimitSeconds * 1000,
  };
}

export function gateRecord({ now }: ServerContext, match: Readonly<Match>, phase = 'waiting'): LoadingGate {
  const { deadlineAt = now(), readyIds = [] } = match.gate ?? {};
  return {
    roomId: match.roomId,
    matchId: match.id,
    gameSlug: match.slug,
    phase,
    players: match.players
      .filter(({ hasLeft }) => !hasLeft)
      .map(({ avatarUrl = null, isBot, userId, userUuid }) => {
        const isReady = phase === 'started' || isBot || readyIds.includes(userUuid);
        return { userUuid, userId, avatarUrl, isReady };
      }),
    deadlineAt,
    serverTime: now(),
  };
}

export const tellGate = (context: ServerContext, match: Readonly<Match>, phase?: string) => {
  const room = context.store.rooms.get(match.roomId);
  if (room) tellMembers(context, room, socketEvents.gameLoadingState, gateRecord(context, match, phase));
};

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
  proceed(context, passed);
}
