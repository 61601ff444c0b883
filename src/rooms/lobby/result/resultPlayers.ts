import { isShared } from '#rules/matchPoints.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { FinishedMatchPlayer, GameFinishedMessage, GameResult } from '#rules/records/match.ts';

/** The match's players, completed with the room's data; the room's members if the match lists none. */
export function mergeResultPlayers(
  resultPlayers: readonly FinishedMatchPlayer[] | undefined,
  roomPlayers: readonly FinishedMatchPlayer[],
): readonly FinishedMatchPlayer[] {
  if (!resultPlayers?.length) return roomPlayers;
  return resultPlayers.map((player) => {
    const member = roomPlayers.find(({ userUuid }) => userUuid === player.userUuid);
    if (!member) return player;
    return {
      ...player,
      fullName: player.fullName?.trim() || member.fullName,
      avatarUrl: player.avatarUrl ?? member.avatarUrl,
      age: player.age ?? member.age,
      province: player.province ?? member.province,
      city: player.city ?? member.city,
    };
  });
}

export type Standing = 'won' | 'lost' | 'draw' | 'none';

export function standingOf(
  { gameSlug, result }: Pick<GameFinishedMessage, 'gameSlug' | 'result'>,
  userId: UserId,
): Standing {
  if (result.winners.includes(userId)) return isShared(gameSlug, result) ? 'draw' : 'won';
  return result.losers.includes(userId) ? 'lost' : 'none';
}

/** Winners first, then by points; equal players keep their order. */
export function rankPlayers(
  players: readonly FinishedMatchPlayer[],
  { score, winners }: GameResult,
): FinishedMatchPlayer[] {
  const hasWon = ({ userUuid }: FinishedMatchPlayer) => Number(winners.includes(userUuid));
  const pointsOf = ({ userUuid }: FinishedMatchPlayer) => score[userUuid] ?? 0;
  return [...players].sort((a, b) => hasWon(b) - hasWon(a) || pointsOf(b) - pointsOf(a));
}

/** A cancelled match has changed nobody's points. */
export const isCancelled = ({ score }: GameResult) => Object.keys(score).length === 0;

/** True when a subscription has doubled this player's points. */
export function isScoreDoubled({ score, vipScoreUserIds }: GameResult, player: FinishedMatchPlayer): boolean {
  if (vipScoreUserIds) return vipScoreUserIds.includes(player.userUuid);
  return player.hasActiveSubscription === true && (score[player.userUuid] ?? 0) > 0;
}
