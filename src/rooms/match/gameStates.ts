import type { BilliardsState } from '#runtime/rules/billiards/billiards.ts';
import type { ChessState } from '#runtime/rules/chess/chess.ts';
import type { FootballState } from '#runtime/rules/football/football.ts';
import type { LudoState } from '#runtime/rules/ludo/ludo.ts';
import type { QuoridorState } from '#runtime/rules/quoridor/quoridor.ts';
import type { GameState, TurnGameState } from '#runtime/rules/records/match.ts';
import type { TableArenaShot } from '#runtime/rules/table-arena/timing.ts';
import type { TicTacToeState } from '#runtime/rules/tic-tac-toe/ticTacToe.ts';

/** What the match screen itself reads of each game; the boards know their states whole. */
interface GameStates {
  tic_tac_toe: TicTacToeState;
  chess: ChessState;
  quoridor: QuoridorState;
  football: FootballState;
  billiards: BilliardsState;
  ludo: LudoState;
  hokm_pasoor: TurnGameState & { phase: string };
  table_arena: TurnGameState & { endedBy?: string | null; lastShot?: TableArenaShot | null };
  hot_potato: TurnGameState & { bombHolderUserId: string | null };
}

export function isStateOf<Game extends keyof GameStates>(
  state: GameState | null | undefined,
  game: Game,
): state is GameStates[Game] {
  return state?.game === game && Array.isArray(state.players);
}

/** The lobby holds a match's place with a state that has no players yet: no board can draw it. */
export function hasPlayersArray(state: GameState): boolean {
  if (Array.isArray(state.players)) return true;
  console.error('[GamePage] game state matched a game slug but has no players[] — dropping it.', state);
  return false;
}
