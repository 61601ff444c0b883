import type { RealtimeGame } from './game.ts';

/** Every real-time game that can be played, by slug. */
export const realtimeGames = new Map<string, RealtimeGame>();
