import type { UserId } from '#rules/records/ids.ts';
import type { GameActionIntent, GameResult, GameState } from '#rules/records/match.ts';
import type { RoomPlayer, RoomRecord } from '#rules/records/room.ts';
import type { BoardModule, MoveTable } from './boardProps.ts';
import type { GameItemChoices, GameSetting } from './gameLobby.ts';
import type { GameMedia } from './gameMedia.ts';
import type { TurnMark } from './seats/turnMarks.ts';

export interface Mover {
  userId: UserId;
  /** An earlier move has not been confirmed yet. */
  hasPending: boolean;
}

/** The action to send for a move; false or null when the state does not allow it. */
type MovePlan = Omit<GameActionIntent, 'type'> | false | null;

/** When a move may be sent, and with what payload. The server checks it again. */
type MoveRule<State, Move extends unknown[]> = {
  // A method, like those of `Game`: its bivariant parameters let one table hold the games of all states.
  plan(state: State, mover: Mover, ...move: Move): MovePlan;
}['plan'];

/** Arrangement of the players' badges above or beside a board. */
export type SeatLayout = 'versus' | 'row' | 'small-row';

interface BoardPlace<State extends GameState, Moves extends MoveTable> {
  /** "page": behind the whole page; "play-area": between header and chat bar. */
  place: 'page' | 'play-area';
  /** The board stays mounted for the next match. */
  staysMounted?: true;
  load(): Promise<BoardModule<State, Moves>>;
}

/** What the player sees between the end of a match and the lobby. */
type GameEnding<State extends GameState> =
  | {
      kind: 'banner';
      /** Milliseconds between the last state and the banner, so that the board can finish its animation. */
      delayMs?(state: State, result: GameResult): number;
      /**
       * True once the match has ended. For games that can end without winners and losers and show a banner then too.
       */
      isOver?(state: State): boolean;
    }
  /** The board shows its own ending. */
  | { kind: 'own'; durationMs: number }
  | { kind: 'none' };

/**
 * Everything that the app needs to know about a game. Its rules are in `rules/<game>/`, its row in
 * `features/game/games.ts`.
 */
export interface Game<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /** Null for a game without a board yet. */
  board: BoardPlace<State, Moves> | null;
  moves: { [Type in keyof Moves]: MoveRule<State, Moves[Type]> };
  media: GameMedia;
  /** Rendering the board is expensive, so the match waits for its first frames and shows the graphics quality. */
  isHeavy: boolean;

  /** Null when the board renders the players itself, or the game shows none. */
  seats: SeatLayout | null;
  /** The player whose badge is marked as on turn. Called only during a match. */
  turnMark(state: State): TurnMark | null;
  /** Text below the players' badges. */
  line(state: State, nameByPlayerId: ReadonlyMap<UserId, string>): string | null;
  /** Of `line`; Persian texts need no direction. */
  lineDirection?: 'ltr';
  /** How to win, for a newcomer: takes the place of `line` until his first move. */
  aim?(state: State, userId: UserId | null): string | null;
  /** Announced by screen readers when it changes. */
  spokenLine?(state: State, userId: UserId | null): string;
  /** The next round, during the pause in which the board still shows the last one. */
  nextRound?(state: State): { currentRound: number; rounds: number } | null;
  /** Hides the text above the title that says that a match is running. */
  hidesRunningMark?: true;
  /** The match's menu has an item for the board's tutorial. */
  hasTutorial: boolean;
  /** Moves that the match's menu offers. */
  menuMoves?: readonly { label: string; type: keyof Moves & string }[];

  ending: GameEnding<State>;
  /** Explains the result of a match that reached its time limit. */
  timeLimitText?: string;
  /** A match can end with losers only and without a loss of points; the lobby shows the result as usual. */
  mayEndWithoutWinner?: true;

  /** Room settings of this game. */
  settings: readonly GameSetting[];
  /** Cosmetic items that players can select for the game. */
  items: GameItemChoices | null;
  /** Class of a member's name in the lobby, for games whose seats determine a team or a colour. */
  nameClass?(room: RoomRecord, member: RoomPlayer): string | undefined;
  /** The room's owner can move members to the other team. */
  hasTeams?: true;
  /** Why a match cannot start with this number of connected players, although it is within the limits. */
  startHint?(playerCount: number): string | null;
  /** Called at touches in the lobby, the last ones before a match, for games with their own way of playing sounds. */
  unlockAudio?(): void;
}
