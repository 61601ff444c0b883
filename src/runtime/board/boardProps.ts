import type { ComponentType, ReactNode, Ref } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import type { GameState } from '#runtime/rules/records/match.ts';
import type { RoomPlayer } from '#runtime/rules/records/room.ts';

/** The moves of a game: what a board hands over, by action type ("ludo:roll"). */
export type MoveTable = Record<string, unknown[]>;

/**
 * What the match screen hands to the board of every game. A board fills its parent element, draws
 * `state`, and tells time with `getServerNow` and `getGameNow` of #core/match/clock.ts.
 * The screen draws the header, the menu, the players' badges, winner lines, the loading gate and the
 * result. A board whose players sit around its table draws them and its winner line itself.
 */
export interface BoardProps<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /** As the server sent it last, or as the user's unanswered move predicts it. */
  state: State;
  /**
   * Sends a move of the signed-in user. Nothing is sent when the state shows that the move is not
   * allowed, so a board need not ask first; where a move can be foreseen, the next `state` shows it.
   */
  sendMove<Type extends keyof Moves & string>(type: Type, ...move: Moves[Type]): void;
  /** UUID; null for nobody. Somebody who only watches is not among `state.players`. */
  currentUserId: string | null;

  /** For the real-time games, which send their own inputs. */
  roomId: string;
  matchId: string;
  token: string;

  /** False while players still load the game. */
  matchStarted: boolean;
  /** A developer pause holds the match: `getGameNow` stands still and moves are not sent. */
  paused: boolean;
  /** False while the match can't be played: paused, not started, or a panel lies over the board. */
  inputEnabled: boolean;
  /** The screen shows the match's result over the board. */
  resultShown: boolean;
  quality: GraphicsQuality;

  /** The room's members by user UUID; a player who left is missing. */
  roomPlayers: ReadonlyMap<string, RoomPlayer>;
  /** Display names of `state.players` by user UUID. */
  nameByPlayerId: ReadonlyMap<string, string>;
  /** The last chat message of each user, by user UUID. */
  floatingMessages: ReadonlyMap<string, string>;

  /** A player's badge, for a board that places them itself. */
  drawSeat(playerId: string): ReactNode;
  /** The free area between header and chat bar, for a board that lies under the whole page. */
  playArea: HTMLElement | null;
  /** A strip under the play area, hidden while empty, for a board's own controls. */
  actionHost: HTMLElement | null;
}

export interface TutorialHandle {
  open(): void;
}

export interface TutorialProps {
  /** The match screen opens the tutorial from its menu. */
  hideButton?: boolean;
  ref?: Ref<TutorialHandle>;
}

/** What `src/features/game/<folder>/Board.tsx` exports. It is loaded when the first match of the game is shown. */
export interface BoardModule<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /** A function component; written as a method, so that one table can hold the boards of all states. */
  Board(props: BoardProps<State, Moves>): ReactNode;
  /** Opened from the match menu, and by itself at the first match. */
  Tutorial?: ComponentType<TutorialProps>;
  /** Runs at every touch while the match is shown, so that the browser lets the game play sounds. */
  unlockAudio?: () => void;
}
