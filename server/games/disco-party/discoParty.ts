/*
 * Rules of a match that has a clock but no turns: `begin` sets the end for clients to show, and
 * `onTimeLimit` marks the state finished, from which `ending` makes a result with empty lists.
 */
import { gameCatalogue } from '#rules/catalogue.ts';
import type { DiscoPartyState } from '#rules/records/discoParty.ts';
import { Refusal } from '../../refusal.ts';
import type { GameModule } from '../module.ts';
import { plainPlayer } from '../turns.ts';

/**
 * Seats beyond the eighth share colours: seat index 9 gets colour 1.
 */
const colorCount = 8;

/** A dance without moves; the match's time limit ends it, and nobody wins. */
export const discoParty: GameModule<DiscoPartyState> = {
  create: ({ players }) => ({
    game: 'disco_party',
    status: 'playing',
    players: players.map((player) => ({
      ...plainPlayer(player),
      seatIndex: player.seatIndex,
      colorIndex: player.seatIndex % colorCount,
    })),
    endsAt: null,
  }),
  begin: (state, startsAt) => ({
    ...state,
    endsAt: startsAt + gameCatalogue.disco_party.matchTimeLimitSeconds * 1000,
  }),
  apply() {
    throw new Refusal('Invalid game action');
  },
  dueAt: () => null,
  onDue: (state) => state,
  onTimeLimit: (state) => ({ ...state, status: 'finished' }),
  leave: (state) => state,
  // The end moves by `downMs` rather than by the second argument; before `begin` it is null and
  // stays so.
  postpone: (state, _ms, downMs) => ({ ...state, endsAt: state.endsAt && state.endsAt + downMs }),
  ending: ({ status }) => (status === 'finished' ? { winners: [], losers: [] } : null),
  botTurn: () => null,
  botMove: () => null,
};
