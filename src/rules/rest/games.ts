/*
 * Types the REST calls for the game list, leaderboards, results, castle upgrades and the
 * collector. The castle and collector POST entries declare no body, so the client states no
 * amount; the collector answers carry both the amount collected and the new count.
 */
import type {
  CastleRequirements,
  CastleUpgradeResult,
  CollectorStatus,
  GameListItem,
  GameResultRecord,
  Leaderboards,
} from '../records/progression.ts';

export interface GameRoutes {
  /** "true" lists the games that need Super VIP access; only players with that access may request it. */
  '/games': { GET: { query: { vip: 'true' | 'false' }; answer: GameListItem[] } };
  '/games/leaderboard': { GET: { answer: Leaderboards } };
  '/games/results/recent': { GET: { answer: GameResultRecord[] } };
  '/games/online-count': { GET: { answer: { count: number } } };
  '/games/castle/requirements': { GET: { answer: CastleRequirements } };
  '/games/castle/upgrade': { POST: { answer: CastleUpgradeResult } };
  '/games/collector/status': { GET: { answer: CollectorStatus } };
  '/games/collector/gems': { POST: { answer: { collectedAmount: number; newGemCount: number } } };
  '/games/collector/xp': { POST: { answer: { collectedAmount: number; newXpCount: number } } };
}
