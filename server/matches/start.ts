/*
 * Turns a waiting room into a running match. startMatch checks the room and its players, then
 * builds the whole match in memory, and only then stores it together with the room that points to
 * it. Clients are told after that, from views made beforehand. A refusal or a failing game
 * therefore stops the start before the match is stored.
 */
import { randomUUID } from 'node:crypto';
import { getGameDefinition } from '#rules/catalogue.ts';
import { listCatalogueItems } from '#rules/items.ts';
import type { UserId } from '#rules/records/ids.ts';
import { loadingGateDeadlineMs } from '#rules/records/match.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import type { SeatedPlayer } from '../games/module.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import { hasSubscription } from '../players/account.ts';
import { ageOn } from '../players/persianDate.ts';
import { Refusal } from '../refusal.ts';
import { refuseClosedGame, refuseDuringLockdown } from '../rooms/access.ts';
import { withBotsReady } from '../rooms/members.ts';
import { canStart, viewOf } from '../rooms/records.ts';
import { tellRoom } from '../rooms/tell.ts';
import { chooseCharacter } from '../shop/character.ts';
import { selectedItem } from '../shop/items.ts';
import type { User } from '../store/accounts.ts';
import type { Match, MatchPlayer, Room } from '../store/rooms.ts';
import { withClocks } from './clocks.ts';
import { countStart } from './dailyStarts.ts';
import { tellGate } from './gate.ts';
import { proceedNow } from './match.ts';
import { readsTutorial } from './newcomers.ts';

/**
 * An account with its seat. The seat number is carried along because it can differ from the
 * position in the list: seats 0 and 2 become positions 0 and 1.
 */
interface Seated {
  user: Readonly<User>;
  seatIndex: number;
}

function seatedPlayer(context: ServerContext, slug: string, { seatIndex, user }: Seated): SeatedPlayer {
  // Several items can share a slot. The set leaves one lookup for each slot, so items in slots a,
  // a and b give two entries.
  const slots = new Set<string>(listCatalogueItems(slug).map(({ slot }) => slot));
  const items = [...slots].map((slot) => [slot, selectedItem(context, user.id, slug, slot)]);
  const { avatarUrl, id, userId } = user;
  const skinItemId = chooseCharacter(context, user);
  return { id, userId, avatarUrl, seatIndex, items: Object.fromEntries(items), skinItemId };
}

/**
 * Profile values as they are at the start; age and subscription are worked out for this moment and
 * then kept with the match.
 */
function matchPlayer({ now }: ServerContext, { user }: Seated): MatchPlayer {
  return {
    userUuid: user.id,
    userId: user.userId,
    fullName: user.fullName,
    avatarUrl: user.avatarUrl,
    hasActiveSubscription: hasSubscription(user, now()),
    age: ageOn(user.birthDateShamsi, now()),
    province: user.province,
    city: user.city,
    isBot: user.bot !== null,
    hasLeft: false,
  };
}

/**
 * Builds the match without storing it. The game receives its players in the order of `seated`,
 * which startMatch has sorted by seat.
 */
function createMatch(context: ServerContext, room: Readonly<Room>, seated: Seated[]): Match {
  const { now, random } = context;
  const { ownerId, settings, slug } = room;
  const players = seated.map((player) => seatedPlayer(context, slug, player));
  const match: Match = {
    id: randomUUID(),
    roomId: room.id,
    gameId: room.gameId,
    slug,
    version: 1,
    state: gameModuleOrRefuse(slug).create({ players, ownerId, settings, random }),
    players: seated.map((player) => matchPlayer(context, player)),
    actionIds: [],
    gate: { readyIds: [], deadlineAt: now() + loadingGateDeadlineMs },
    startedAt: now(),
    endsAt: null,
    changedAt: now(),
  };
  // One newcomer is enough to hold the match at the gate for everybody, even in a game that does
  // not ask for one.
  const isGated =
    getGameDefinition(slug)?.requiresLoadingGate ||
    match.players.some((player) => readsTutorial(context, match, player));
  // A gated match is returned without clocks, so loading and reading do not use up playing time.
  return isGated ? match : withClocks(context, match);
}

/**
 * Throws a Refusal with 403 for anyone but the owner, and with 409 if a match is already running
 * or somebody is not ready.
 */
export function startMatch(
  context: ServerContext,
  waiting: Readonly<Room>,
  userId: UserId,
  startId?: string,
) {
  const { now, store } = context;
  // Has to come before canStart, which looks at the readiness of the members. This room, not
  // `waiting`, is also the one stored below.
  const room = withBotsReady(context, waiting);
  if (room.ownerId !== userId) throw new Refusal('Only the room owner can start the game', 403);
  if (room.matchId) throw new Refusal('Game can only be started from a waiting room', 409);
  if (!canStart(room)) throw new Refusal('All players must be ready before starting', 409);
  // Sorting works in place, so it is done on a copy of the room's members. A member whose account
  // no longer exists is dropped from the match.
  const seated = [...room.members]
    .sort((a, b) => a.seatIndex - b.seatIndex)
    .flatMap(({ seatIndex, userId }) => {
      const user = store.users.get(userId);
      return user ? [{ user, seatIndex }] : [];
    });
  const players = seated.map(({ user }) => user);
  refuseClosedGame(context, room.gameId, players, userId);
  // The role is that of the person who starts, so staff can start a match for other players during
  // a lockdown.
  if (!isStaffRole(store.users.get(userId)?.role)) refuseDuringLockdown(context, players);
  const match = createMatch(context, room, seated);
  // A game that fails here must not leave a stored match behind.
  const views = room.members.map(({ userId }) => ({ userId, state: viewOf(match, userId) }));
  // Match and room change together, since other code finds the match through room.matchId.
  // Clearing lastFinish means that tellMissedResult has no earlier result left to send.
  const started = store.change(() => {
    if (getGameDefinition(room.slug)?.type === 'game') countStart(store, match, userId);
    store.matches.put(match);
    return store.rooms.put({ ...room, matchId: match.id, lastFinish: null, startId });
  });
  // The lobby prepares an empty match at the first message and fills it at the second.
  tellRoom(context, started);
  // Each member gets the state as seen from his own place, not the full one.
  for (const { state, userId } of views) {
    context.tellUser(userId, socketEvents.roomGameStarted, {
      roomId: room.id,
      matchId: match.id,
      gameSlug: match.slug,
      version: match.version,
      initialState: state,
      serverTime: now(),
      loadingGate: match.gate !== null,
    });
  }
  // Sent after the start message, so a client knows the match before it hears about its gate.
  if (match.gate) tellGate(context, match);
  // Passes only the id, so the match must be in the store by now.
  proceedNow(context, match.id);
}
