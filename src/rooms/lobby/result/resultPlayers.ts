import type { FinishedMatchPlayer, GameResult } from '#runtime/rules/records/match.ts';

/** Players as the match had them, with what the room knows better; the room's members when it named none. */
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

export function standingOf({ losers, winners }: GameResult, userId: string): Standing {
  // After a draw all players are winners.
  if (winners.includes(userId)) return winners.length > 1 && losers.length === 0 ? 'draw' : 'won';
  return losers.includes(userId) ? 'lost' : 'none';
}

/** A subscription has doubled this player's points. */
export function isScoreDoubled({ score, vipScoreUserIds }: GameResult, player: FinishedMatchPlayer): boolean {
  if (vipScoreUserIds) return vipScoreUserIds.includes(player.userUuid);
  return player.hasActiveSubscription === true && (score[player.userUuid] ?? 0) > 0;
}
