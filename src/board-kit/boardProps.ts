import type { ComponentType, ReactNode, Ref } from 'react';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GameState } from '#rules/records/match.ts';
import type { RoomPlayer } from '#rules/records/room.ts';

/** A game's moves: arguments of `sendMove` by action type ("ludo:roll"). */
export type MoveTable = Record<string, unknown[]>;

/**
 * What the match page passes to the board of every game. A board fills its parent element, renders `state`, and uses
 * `getServerNow` and `getGameNow` of #core/match/clock.ts for times. The page renders the header, the menu, the
 * players' badges, the line about the winner, the loading gate and the result. A board with seats around its table
 * renders badges and that line itself.
 */
export interface BoardProps<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /** The latest confirmed state, or the one predicted after the user's unconfirmed move. */
  state: State;
  /**
   * Sends a move of the signed-in user. A move that the state does not allow is dropped, so a board need not check
   * first. If the move can be predicted, the next `state` contains it.
   */
  sendMove<Type extends keyof Moves & string>(type: Type, ...move: Moves[Type]): void;
  /** UUID of the viewer; null when nobody may play. A spectator is not in `state.players`. */
  currentUserId: UserId | null;

  /** For real-time games, which send their inputs themselves. */
  roomId: string;
  matchId: string;

  /** False while players are still loading the game. */
  matchStarted: boolean;
  /** Developers have paused the match: `getGameNow` stands still and moves are not sent. */
  paused: boolean;
  /** False while the user cannot play: the match is paused or has not started, or a panel covers the board. */
  inputEnabled: boolean;
  /** The match's result is shown over the board. */
  resultShown: boolean;
  quality: GraphicsQuality;

  /** The room's members by user UUID, without players who have left. */
  roomPlayers: ReadonlyMap<UserId, RoomPlayer>;
  /** Display names of `state.players` by user UUID. */
  nameByPlayerId: ReadonlyMap<UserId, string>;
  /** Latest chat message by user UUID. */
  floatingMessages: ReadonlyMap<UserId, string>;

  /** Renders a player's badge, for boards that position them. */
  drawSeat(playerId: UserId): ReactNode;
  /** The area between header and chat bar, for a board that extends behind the whole page. */
  playArea: HTMLElement | null;
  /** Container below the play area for a board's own controls; hidden while empty. */
  actionHost: HTMLElement | null;
}

export interface TutorialHandle {
  open(): void;
}

export interface TutorialProps {
  /** Hides the tutorial's own button, as the match's menu opens it. */
  hideButton?: boolean;
  /** True while the server holds the match back for its players. */
  isMatchWaiting?: boolean;
  ref?: Ref<TutorialHandle>;
}

/** What `src/features/game/<folder>/Board.tsx` exports. It is loaded when the first match of the game is shown. */
export interface BoardModule<State extends GameState = GameState, Moves extends MoveTable = MoveTable> {
  /**
   * A function component, declared as a method: its bivariant parameters let one table hold the boards of all states.
   */
  Board(props: BoardProps<State, Moves>): ReactNode;
  /** Opened from the match's menu, and automatically before the first match. */
  Tutorial?: ComponentType<TutorialProps>;
  /** Called at every touch during a match, so that the browser allows the game's sounds. */
  unlockAudio?: () => void;
}
