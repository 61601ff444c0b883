import type { GamePlayer, GameState } from './match.ts';

export interface DiscoPartyPlayer extends GamePlayer {
  seatIndex: number;
  /** Colour of the dancer's clothes, 0 to 7. */
  colorIndex: number;
}

/** Everybody dances; nobody can do anything. */
export interface DiscoPartyState extends GameState {
  game: 'disco_party';
  players: DiscoPartyPlayer[];
  /** When the music stops, milliseconds since the epoch; null before it begins. */
  endsAt: number | null;
}
