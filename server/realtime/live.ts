import { getGameDefinition } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { MatchReference } from '#rules/records/match.ts';
import type { GameSnapshotMessage } from '#rules/records/realtime.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { type Allowance, createAllowance } from '../allowance.ts';
import type { ChannelSocket } from '../channel/connection.ts';
import type { ServerContext } from '../context.ts';
import { runGame } from '../games/failure.ts';
import { isImpersonated } from '../rooms/members.ts';
import type { Match } from '../store/rooms.ts';
import type { BotInput, PlayerInput, RealtimeGame, World, WorldEnding } from './game.ts';
import { createTicker } from './ticker.ts';

/** Upper limit of a tick's `seconds`, after a long pause of the server. */
const longestStepSeconds = 0.25;

interface Player {
  isBot: boolean;
  /** Time of the last input, milliseconds since the epoch; null before the first one and after a timeout. */
  lastInputAt: number | null;
}

/** Ends the match; a null ending cancels it. */
type Conclude = (match: Readonly<Match>, ending: WorldEnding | null) => void;

export interface LiveMatch {
  slug: string;
  roomId: string;
  inputAllowance: Allowance;
  world: World;
  /** By user UUID, without players who have left. */
  players: Map<UserId, Player>;
  snapshot: GameSnapshotMessage | null;
}

/** Running simulations of real-time matches, in memory only. */
export function createLive() {
  const ticker = createTicker();
  return { ticker, matches: new Map<string, LiveMatch>(), close: ticker.close };
}

export type Live = ReturnType<typeof createLive>;

const restingInput = { seq: 0, moveX: 0, moveZ: 0, jumps: false };

const rulesOf = (slug: string) => {
  const rules = getGameDefinition(slug)?.realtimeServer;
  if (!rules) throw new Error(`The catalogue does not say how often ${slug} ticks.`);
  return rules;
};

function stop({ live }: ServerContext, matchId: string) {
  live.ticker.stop(matchId);
  live.matches.delete(matchId);
}

/** Asks the bots for inputs and stops players whose input has timed out. */
function gatherInputs(context: ServerContext, live: LiveMatch, now: number, timeoutMs: number) {
  const { players, world } = live;
  for (const [userId, player] of players) {
    if (player.isBot && !isImpersonated(context, userId)) {
      const difficulty = context.store.users.get(userId)?.bot?.difficulty ?? 'medium';
      const wish: BotInput | null = world.steer(userId, difficulty);
      if (wish) world.input(userId, { ...restingInput, ...wish, seq: now * 1000 }, now);
    } else if (player.lastInputAt !== null && now > player.lastInputAt + timeoutMs) {
      player.lastInputAt = null;
      world.input(userId, restingInput, now);
    }
  }
}

function tellSnapshot(
  context: ServerContext,
  match: Readonly<Match>,
  live: LiveMatch,
  tick: number,
  serverTime: number,
) {
  const { id: matchId, roomId } = match;
  live.snapshot = { ...live.world.snapshot(), matchId, roomId, tick, serverTime };
  const members = context.store.rooms.get(roomId)?.members ?? [];
  context.stream(
    members.map(({ userId }) => userId),
    socketEvents.gameSnapshot,
    live.snapshot,
  );
}

function start(
  context: ServerContext,
  match: Readonly<Match>,
  game: RealtimeGame,
  conclude: Conclude,
): LiveMatch {
  const {
    live: { matches, ticker },
    random,
    store,
  } = context;
  const { introMs = 0 } = getGameDefinition(match.slug) ?? {};
  const { inputTimeoutMs = Number.POSITIVE_INFINITY, maxInputHz, snapshotHz, tickHz } = rulesOf(match.slug);
  const now = context.now();
  const settings = store.rooms.get(match.roomId)?.settings ?? {};
  const startsAt = now + introMs;
  const world = runGame(() => game.begin({ state: match.state, settings, now, startsAt, random }));
  const players = new Map<UserId, Player>(
    match.players.map(({ isBot, userUuid }) => [userUuid, { isBot, lastInputAt: null }]),
  );
  const { roomId, slug } = match;
  const inputAllowance = createAllowance({ burst: maxInputHz, perSecond: maxInputHz }, context.now);
  const live: LiveMatch = { slug, roomId, inputAllowance, world, players, snapshot: null };
  matches.set(match.id, live);

  /** A write that fails, for example on a full disk, is tried again: the simulation cannot. */
  function end(ending: WorldEnding | null) {
    stop(context, match.id);
    context.alarms.runNow(match.id, () => {
      const ended = store.matches.get(match.id);
      if (ended) conclude(ended, ending);
    });
  }

  let last = -1;
  function runTick(tick: number) {
    // The record is gone when the match ended in another way: players left or voted to cancel it.
    const running = store.matches.get(match.id);
    if (!running) return stop(context, match.id);
    const serverTime = Math.round(beginsAt + (tick * 1000) / tickHz);
    const seconds = Math.min(longestStepSeconds, (tick - last) / tickHz);
    gatherInputs(context, live, serverTime, inputTimeoutMs);
    world.tick({ now: serverTime, seconds });
    const isTimeUp = running.endsAt !== null && serverTime >= running.endsAt;
    const ending = world.ending() ?? (isTimeUp ? world.onTimeLimit() : null);
    const isShown = Math.floor((tick * snapshotHz) / tickHz) > Math.floor((last * snapshotHz) / tickHz);
    last = tick;
    if (isShown || ending || world.needsSnapshot?.()) tellSnapshot(context, running, live, tick, serverTime);
    if (ending) end(ending);
  }

  const firstTickAt = ticker.start(match.id, 1000 / tickHz, (tick) => {
    try {
      runTick(tick);
    } catch (error) {
      console.error(`[realtime] a match of ${match.slug} failed`, error);
      end(null);
    }
  });
  const beginsAt = now + firstTickAt - performance.now();
  return live;
}

/** Starts the match's simulation if it does not run yet, and removes players who have left. */
export function syncSimulation(
  context: ServerContext,
  match: Readonly<Match>,
  game: RealtimeGame,
  conclude: Conclude,
) {
  const live = context.live.matches.get(match.id) ?? start(context, match, game, conclude);
  for (const { hasLeft, userUuid } of match.players) {
    if (hasLeft && live.players.delete(userUuid)) runGame(() => live.world.leave(userUuid));
  }
}

/** Drops inputs of users who do not play in the match, and those above the rate limit. */
export function takeInput(
  { live, now }: ServerContext,
  userId: UserId,
  { matchId, roomId }: MatchReference,
  input: PlayerInput,
) {
  const running = live.matches.get(matchId);
  const player = running?.players.get(userId);
  if (!running || !player || running.roomId !== roomId) return;
  const { inputAllowance, slug, world } = running;
  if (!inputAllowance.spend(userId)) return;
  const time = now();
  player.lastInputAt = time;
  try {
    world.input(userId, input, time);
  } catch (error) {
    console.error(`[realtime] an input of ${slug} failed`, error);
  }
}

/** The player's page is new or has reconnected. */
export function playerReconnected({ live, store }: ServerContext, userId: UserId) {
  const matchId = store.rooms.first('member', userId)?.matchId;
  live.matches.get(matchId ?? '')?.world.reconnect?.(userId);
}

/** Sends the latest snapshot to a new socket: in games with rare snapshots the next one takes a while. */
export function sendLatestSnapshot({ live }: ServerContext, socket: ChannelSocket, matchId: string) {
  const snapshot = live.matches.get(matchId)?.snapshot;
  if (snapshot) socket.emit(socketEvents.gameSnapshot, snapshot);
}
