import type { GameActionIntent, GameResult, GameState } from '#runtime/rules/records/match.ts';
import type { RoomPlayer, RoomRecord } from '#runtime/rules/records/room.ts';
import type { BoardModule, MoveTable } from './boardProps.ts';
import type { GameItemChoices, GameSetting } from './gameLobby.ts';
import type { GameMedia } from './gameMedia.ts';
import type { TurnMark } from './seats/turnMarks.ts';

export interface Mover {
  /** UUID. */
  userId: string;
  /** An earlier move still waits for the server. */
  hasPending: boolean;
}

/** What to send for a move; false or null when the state does not allow it. */
type MovePlan = Omit<GameActionIntent, 'type'> | false | null;

/** When the client sends a move, and with what. The server judges it once more. */
type MoveRule<State, Move extends unknown[]> = {
  // A method, as are those of `Game`: only so can one table hold the games of all states.
  plan(state: State, mover: Mover, ...move: Move): MovePlan;
}['plan'];

/** How the players' badges stand over or beside a board. */
export type SeatLayout = 'versus' | 'corners' | 'row' | 'small-row';

interface BoardPlace<State extends GameState, Moves extends MoveTable> {
  /** "page": under everything else of the screen; "play-area": between header and chat bar. */
  place: 'page' | 'play-area';
  /** The board goes on into the next match instead of starting anew. */
  staysMounted?: true;
  load(): Promise<BoardModule<State, Moves>>;
}

/** What a player sees between the end of a match and the lobby. */
type GameEnding<State extends GameState> =
  | {
      kind: 'banner';
      /** How long the board shows its last moment before the banner may cover it, in milliseconds. */
      delayMs?(state: State, result: GameResult): number;
      /** Shows a banner for an ending without winners and losers too. */
      isOver?(state: State): boolean;
    }
  /** The board plays an ending of its own. */
  | { kind: 'own'; durationMs: number }
  | { kind: 'none' };

/** All that the app asks of a game. Its rules lie in `runtime/rules/<game>/`, its row in `features/game/games.ts`. */
export interface Game<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /** null: the game has no board yet. */
  board: BoardPlace<State, Moves> | null;
  moves: { [Type in keyof Moves]: MoveRule<State, Moves[Type]> };
  media: GameMedia;
  /** The board draws so much that the match waits for its first pictures and shows the graphics quality. */
  isHeavy: boolean;

  /** null: the board shows its players itself, or the game shows none. */
  seats: SeatLayout | null;
  /** Whose badge is marked as on turn; asked for while the match is played. */
  turnMark(state: State): TurnMark | null;
  /** A line under the players' badges. */
  line(state: State, nameByPlayerId: ReadonlyMap<string, string>): string | null;
  /** Read out by screen readers as it changes. */
  spokenLine?(state: State): string | null;
  /** The round that comes next, while the last one is still on the board. */
  nextRound?(state: State): { currentRound: number; rounds: number } | null;
  /** Hides the words over the game's title that say that a match is running. */
  hidesRunningMark?: true;
  /** The match's menu opens the board's tutorial. */
  hasTutorial: boolean;
  /** Moves that the match's menu offers. */
  menuMoves?: readonly { label: string; type: keyof Moves & string }[];

  ending: GameEnding<State>;
  /** Why a match that ran out of time ended as it did. */
  timeLimitText?: string;
  /** Everybody can lose without points being lost; the lobby then shows the result as usual. */
  mayEndWithoutWinner?: true;

  /** What the owner of a room can choose besides its name. */
  settings: readonly GameSetting[];
  /** What players can wear in the game. */
  items: GameItemChoices | null;
  /** Class of a member's name in the lobby, where a seat means a team or a colour. */
  nameClass?(room: RoomRecord, member: RoomPlayer): string | undefined;
  /** The owner can move members to the other team. */
  hasTeams?: true;
  /** Why a match can't start with so many connected players, although there are enough. */
  startHint?(playerCount: number): string | null;
  /** Runs at touches in the lobby, the last ones before a match, for a game that plays sounds in a way of its own. */
  unlockAudio?(): void;
}
