/*
 * Turns the end of a match into stored records and messages to its players. The rewards are worked
 * out first, and from them the result, the message and the reopened room, before anything is
 * written. One store change then holds the points, the results, the caller's `settle`, the removal
 * of the match and the room. Only when it has succeeded is the alarm cleared and are the members
 * told, so a failed write announces nothing and leaves the match's alarm in place.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { GameResult } from '#rules/records/match.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import type { MatchEnding } from '../games/module.ts';
import { addResult } from '../players/results.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { tellMembers, tellRoom } from '../rooms/tell.ts';
import { scoreKey } from '../store/games.ts';
import type { Match, Room, RoomMember } from '../store/rooms.ts';
import { calculateRewards, type Reward } from './points.ts';

type Kept = Pick<Reward, 'userId' | 'points' | 'xp' | 'outcome'>;

/**
 * A user who is no longer stored is passed over. Totals stop at zero, but the result keeps the
 * full points: a score of 5 with a reward of -8 becomes 0, and the result says -8.
 */
export function keepReward({ now, store }: ServerContext, gameId: string, reward: Kept) {
  const { outcome, points, userId, xp } = reward;
  const user = store.users.get(userId);
  if (!user) return;
  const id = scoreKey(userId, gameId);
  const score = (store.gameScores.get(id)?.score ?? 0) + points;
  store.gameScores.put({ id, userId, gameId, score: Math.max(0, score) });
  store.users.put({ ...user, xp: Math.max(0, user.xp + xp) });
  const createdAt = new Date(now()).toISOString();
  addResult(store, { userId, gameId, score: points, outcome, createdAt });
}

/** Who is neither winner nor loser stands between them. */
function byMerit(players: Match['players'], { losers, winners }: MatchEnding): Match['players'] {
  // Winners get -2, players in neither list get -1 from `indexOf`, and losers count up from 0 in
  // the order of their list. The sort is stable, so several winners keep their order in the match.
  const rank = (userId: UserId) => (winners.includes(userId) ? -2 : losers.indexOf(userId));
  return players.toSorted((a, b) => rank(a.userUuid) - rank(b.userUuid));
}

/** Bots stay in the lobby for a moment after a match. */
function backInLobby({ now, random, store }: ServerContext, member: RoomMember): RoomMember {
  const { postGameStayMaxSeconds, postGameStayMinSeconds } = readPlaySettings(store).bots;
  // With bounds of 10 and 30 seconds, a random value of 0.5 gives a stay of 20 seconds.
  const stay = postGameStayMinSeconds + random() * (postGameStayMaxSeconds - postGameStayMinSeconds);
  return {
    ...member,
    isReady: false,
    cancelRequested: false,
    leavesAt: member.isBot ? new Date(now() + stay * 1000).toISOString() : null,
  };
}

/**
 * Ends the match and returns the room to the lobby. Without an ending the match was cancelled and changes nobody's
 * points, except those of who had left it; `notice` tells the players why. `settle` belongs to the same transaction.
 */
export function finishMatch(
  context: ServerContext,
  match: Readonly<Match>,
  ending: MatchEnding | null,
  notice?: string,
  settle = () => {},
) {
  const { alarms, now, store } = context;
  const room = store.rooms.get(match.roomId);
  const rewards = calculateRewards(context, match, ending);
  // A cancelled match that changes no points sends an empty score, not a zero for each player.
  const isWithoutPoints = !ending && rewards.every(({ points }) => points === 0);
  const result: GameResult = {
    winners: ending?.winners ?? [],
    losers: ending?.losers ?? [],
    score: isWithoutPoints ? {} : Object.fromEntries(rewards.map(({ points, userId }) => [userId, points])),
    vipScoreUserIds: rewards.filter(({ isDoubled }) => isDoubled).map(({ userId }) => userId),
    teamPoints: ending?.teamPoints,
  };
  const message = {
    roomId: match.roomId,
    matchId: match.id,
    gameSlug: match.slug,
    result,
    players: ending ? byMerit(match.players, ending) : match.players,
    ownerId: room?.ownerId,
    notice,
  };
  const at = new Date(now()).toISOString();
  // When the room is gone, the match is still rewarded and deleted, but there is nobody to tell.
  const reopened: Room | undefined = room && {
    ...room,
    matchId: null,
    members: room.members.map((member) => backInLobby(context, member)),
    lastFinish: {
      message,
      at,
      unseenBy: room.members.filter(({ isBot }) => !isBot).map(({ userId }) => userId),
      actionIds: match.actionIds,
    },
    quietSince: at,
  };
  store.change(() => {
    for (const reward of rewards) keepReward(context, match.gameId, reward);
    settle();
    store.matches.delete(match.id);
    if (reopened) store.rooms.put(reopened);
  });
  alarms.clear(match.id);
  if (!reopened) return;
  tellMembers(context, reopened, socketEvents.gameFinished, message);
  tellRoom(context, reopened);
}
