/*
 * Lays out the board with the seats, a status line and a host for action controls, or shows the
 * waiting card while there is nothing to draw. The board element is built once per render and put
 * in one of two places, depending on the game's definition. Moves pass through here on their way
 * to the server page object, which tells whether the user still needs the hint about the game's
 * aim.
 */
import { type Ref, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import type { BoardProps, TutorialHandle, TutorialProps } from '#board-kit/boardProps.ts';
import { settingsStore } from '#core/settings/store.ts';
import { findGame } from '#features/game/games.ts';
import type { GameState } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { useKnownMembers } from './knownMembers.ts';
import { MatchBoard } from './MatchBoard.tsx';
import { sendMove } from './matchCommands.ts';
import type { MatchPage } from './matchPage.ts';
import { Seat, SeatRow } from './SeatRow.tsx';
import { playerDisplayName } from './seats.ts';
import { WaitingCard } from './WaitingCard.tsx';

interface MatchStageProps
  extends Pick<BoardProps, 'matchStarted' | 'paused' | 'inputEnabled' | 'resultShown' | 'floatingMessages'>,
    Pick<TutorialProps, 'isMatchWaiting'> {
  page: MatchPage;
  room: RoomRecord | null;
  matchId: string | undefined;
  state: GameState | null;
  tutorialRef: Ref<TutorialHandle>;
}

/** The board with the players' badges, either between header and chat bar or behind the whole page. */
export function MatchStage({
  page,
  room,
  matchId,
  state,
  tutorialRef,
  floatingMessages,
  ...board
}: MatchStageProps) {
  const { roomId, userId: currentUserId } = page;
  const quality = useStore(settingsStore, ({ graphicsQuality }) => graphicsQuality);
  // Both hosts are kept in state instead of refs, because the board needs a new render once the
  // elements exist. They are null on the first render.
  const [playArea, setPlayArea] = useState<HTMLElement | null>(null);
  const [actionHost, setActionHost] = useState<HTMLElement | null>(null);
  /** The last match in which the user has made a move. */
  const [movedIn, setMovedIn] = useState<string>();
  // Goes on listing members who have left, so their names and badges outlast their place in the
  // room record.
  const roomPlayers = useKnownMembers(room);
  const nameByPlayerId = useMemo(
    () =>
      new Map(
        state?.players.map((player) => [player.id, playerDisplayName(player, roomPlayers.get(player.id))]),
      ),
    [state, roomPlayers],
  );
  const game = findGame(state?.game);
  const place = game?.board?.place;

  // Stands below the hooks, which must run on every render. After it the state, match id and game
  // are known to be there.
  if (!state || !matchId || !place) {
    return (
      <div className="flex min-h-0 flex-1">
        <WaitingCard roomId={roomId} room={room} />
      </div>
    );
  }

  const seatFacts = { currentUserId, roomPlayers, floatingMessages };
  // Comparing match ids makes the hint return by itself: after a move in match A, movedIn is A, so
  // in match B the user is a newcomer again. Spectators never are, as they have no player entry.
  const isNewcomer =
    movedIn !== matchId && state.status === 'playing' && state.players.some(({ id }) => id === currentUserId);
  // The game's own line goes first. Only null or undefined gives way to the aim; an empty line
  // suppresses both.
  const line = game.line(state, nameByPlayerId) ?? (isNewcomer ? game.aim?.(state, currentUserId) : null);
  const drawnBoard = (
    <MatchBoard
      {...board}
      {...seatFacts}
      state={state}
      sendMove={(type, ...move) => {
        // Marks the match before sending, so the hint goes away with the first attempted move.
        setMovedIn(matchId);
        sendMove(page, type, ...move);
      }}
      roomId={roomId}
      matchId={matchId}
      quality={quality}
      nameByPlayerId={nameByPlayerId}
      drawSeat={(playerId) => {
        // An id that is not among the match's players draws no seat.
        const player = state.players.find(({ id }) => id === playerId);
        return player && <Seat {...seatFacts} state={state} player={player} />;
      }}
      playArea={playArea}
      actionHost={actionHost}
      tutorialRef={tutorialRef}
    />
  );

  // A page board lies behind the rest, so the layers above it let touches through. The seat row
  // takes them back for itself.
  return (
    <>
      {place === 'page' && <div className="absolute inset-0">{drawnBoard}</div>}
      <div
        ref={setPlayArea}
        dir="ltr"
        className={`relative flex min-h-0 flex-1 flex-col ${place === 'page' ? 'pointer-events-none' : ''}`}
      >
        <SeatRow {...seatFacts} state={state} />
        <p
          role="status"
          className="relative z-10 flex h-7 justify-center text-sm leading-7 font-bold text-white"
        >
          {line && (
            <span dir={game.lineDirection ?? 'rtl'} className="rounded-full bg-night/75 px-3">
              {line}
            </span>
          )}
        </p>
        <p role="status" className="sr-only">
          {game.spokenLine?.(state, currentUserId)}
        </p>
        {place === 'play-area' && <div className="relative min-h-0 flex-1">{drawnBoard}</div>}
      </div>
      <div
        ref={setActionHost}
        className={`relative empty:hidden ${place === 'page' ? 'pointer-events-none' : ''}`}
      />
    </>
  );
}
