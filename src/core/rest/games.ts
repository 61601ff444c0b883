/*
 * Reads and changes game data through the typed REST client, with one request per function except
 * in `getAllGames`, which joins the plain and the VIP list.
 */
import type { GameListItem } from '#rules/records/progression.ts';
import type { Part } from '#rules/rest/routes.ts';
import { callApi, parseApiResponse, sendApiCall } from './client.ts';

export const getGames = (token: string, vip = false) =>
  callApi('GET', '/games', { token, query: { vip: vip ? 'true' : 'false' } });

/** Players without access to the VIP games get an empty list; that refusal is neither thrown nor logged. */
async function getVipGames(token: string): Promise<Part<'/games', 'GET', 'answer'>> {
  // `callApi` would throw on the 403, so the raw response is taken and its status checked before
  // parsing.
  const response = await sendApiCall('GET', '/games', { token, query: { vip: 'true' } });
  return response.status === 403 ? [] : parseApiResponse(response);
}

/** Merges both lists; the VIP list's entry wins for a game in both. */
export async function getAllGames(token: string): Promise<GameListItem[]> {
  // Any failure other than the VIP list's 403 rejects the whole call, so a partial list is never
  // returned.
  const lists = await Promise.all([getGames(token), getVipGames(token)]);
  // A repeated `Map` key takes the later value but keeps its first place: a, b followed by c, VIP
  // b gives a, VIP b, c.
  return [...new Map(lists.flat().map((game) => [game.id, game])).values()];
}

export const getGamesLeaderboard = (token: string) => callApi('GET', '/games/leaderboard', { token });

export const getGamesResultsRecent = (token: string) => callApi('GET', '/games/results/recent', { token });

export const getGamesCastleRequirements = (token: string) =>
  callApi('GET', '/games/castle/requirements', { token });

/**
 * The empty object counts as a body, so `{}` is sent with the JSON content type.
 */
export const postGamesCastleUpgrade = (token: string) =>
  callApi('POST', '/games/castle/upgrade', { token, body: {} });

export const getGamesCollectorStatus = (token: string) =>
  callApi('GET', '/games/collector/status', { token });

export const getGamesOnlineCount = (token: string) => callApi('GET', '/games/online-count', { token });

export const postGamesCollectorGems = (token: string) =>
  callApi('POST', '/games/collector/gems', {
    token,
    body: {},
  });

export const postGamesCollectorXp = (token: string) =>
  callApi('POST', '/games/collector/xp', {
    token,
    body: {},
  });
