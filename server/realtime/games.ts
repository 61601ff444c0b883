import type { RealtimeGame } from './game.ts';

/** Every playable real-time game, by slug. */
export const realtimeGames = new Map<string, RealtimeGame>();
