import type {
  CastleRequirements,
  CastleUpgradeResult,
  CollectorStatus,
  GameRecord,
  Leaderboards,
  RecentGameResult,
} from '#runtime/rules/records/progression.ts';
import { callApi, parseApiResponse, sendApiCall } from './client.ts';
import { withQuery } from './path.ts';

export const getGames = (token: string, vip = false) =>
  callApi<GameRecord[]>('GET', withQuery('/games', { vip: String(vip) }), { token });

/** Players without the right to the VIP games see the others: that refusal is no failure, nor worth a log. */
async function getVipGames(token: string): Promise<GameRecord[]> {
  const response = await sendApiCall('GET', withQuery('/games', { vip: 'true' }), { token });
  return response.status === 403 ? [] : parseApiResponse<GameRecord[]>(response);
}

/** Both lists as one; a game in both counts as the VIP list has it. */
export async function getAllGames(token: string): Promise<GameRecord[]> {
  const lists = await Promise.all([getGames(token), getVipGames(token)]);
  return [...new Map(lists.flat().map((game) => [game.id, game])).values()];
}

export const getGamesLeaderboard = (token: string) =>
  callApi<Leaderboards>('GET', '/games/leaderboard', { token });

export const getGamesResultsRecent = (token: string) =>
  callApi<RecentGameResult[]>('GET', '/games/results/recent', { token });

export const getGamesCastleRequirements = (token: string) =>
  callApi<CastleRequirements>('GET', '/games/castle/requirements', { token });

export const postGamesCastleUpgrade = (token: string) =>
  callApi<CastleUpgradeResult>('POST', '/games/castle/upgrade', { token, body: {} });

export const getGamesCollectorStatus = (token: string) =>
  callApi<CollectorStatus>('GET', '/games/collector/status', { token });

export const getGamesOnlineCount = (token: string) =>
  callApi<{ count: number }>('GET', '/games/online-count', { token });

export const postGamesCollectorGems = (token: string) =>
  callApi<{ collectedAmount: number; newGemCount: number }>('POST', '/games/collector/gems', {
    token,
    body: {},
  });

export const postGamesCollectorXp = (token: string) =>
  callApi<{ collectedAmount: number; newXpCount: number }>('POST', '/games/collector/xp', {
    token,
    body: {},
  });
