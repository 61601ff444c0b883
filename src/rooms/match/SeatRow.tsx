/*
 * Draws the players' badges in the layout that the game asks for. A badge joins three sources: the
 * match's player entry, the remembered room member and the live marks for voice and turn. The row
 * only chooses spacing and size, while the same badge can also be drawn alone by a board.
 */
import { Fragment } from 'react';
import type { SeatLayout } from '#board-kit/game.ts';
import { PlayerSeatBadge } from '#board-kit/seats/PlayerSeatBadge.tsx';
import { useVoiceMarks } from '#core/voice/useVoiceMarks.ts';
import { findGame } from '#features/game/games.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GamePlayer, GameState } from '#rules/records/match.ts';
import type { RoomPlayer } from '#rules/records/room.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { getSeatedPlayers, getSeatTurn } from './seats.ts';

export interface SeatFacts {
  state: GameState;
  currentUserId: UserId;
  roomPlayers: ReadonlyMap<UserId, RoomPlayer>;
  /** Latest chat message by user UUID. */
  floatingMessages: ReadonlyMap<UserId, string>;
}

/** A player's badge. For a player who was never seen in the room only the match's data are shown. */
export function Seat({
  player,
  state,
  currentUserId,
  roomPlayers,
  floatingMessages,
}: SeatFacts & { player: GamePlayer }) {
  // May be undefined, so the fields taken from it are optional; ids and avatar come from the
  // match's player instead.
  const member = roomPlayers.get(player.id);
  // The hook is called once and returns a lookup, which is then asked for this player's marks.
  const voiceMarksOf = useVoiceMarks();
  return (
    <PlayerSeatBadge
      userUuid={player.id}
      userId={player.userId}
      fullName={member?.fullName}
      avatarUrl={player.avatarUrl}
      hasSubscription={member?.hasActiveSubscription}
      isBot={member?.isBot}
      gameScore={member?.gameScore}
      isConnected={member?.isConnected}
      cancelRequested={member?.cancelRequested}
      disconnectedUntil={member?.disconnectedUntil ?? undefined}
      isSelf={player.id === currentUserId}
      floatingMessage={floatingMessages.get(player.id)}
      {...voiceMarksOf(player.id)}
      {...getSeatTurn(state, player.id)}
    />
  );
}

/**
 * A full record: a new layout does not compile until it has classes here. The table of crowded
 * rows is partial, as "versus" has no smaller form.
 */
const rowClasses: Record<SeatLayout, string> = {
  versus: 'items-center justify-center gap-8',
  row: 'flex-wrap justify-center gap-y-3',
  // Four badges must fit on the narrowest phone.
  'small-row': 'flex-wrap justify-center gap-y-3',
};

/** Six badges fit on the narrowest phone, with names as large as in other rows. */
const manySeats: Partial<Record<SeatLayout, { from: number; className: string }>> = {
  row: { from: 3, className: '[zoom:0.66] [&_.seat-name]:max-w-20 [&_.seat-name]:text-base' },
  // On a low screen a second row would hide the players behind it.
  'small-row': {
    from: 5,
    className:
      '[@media(max-height:44rem)]:[zoom:0.66] [@media(max-height:44rem)]:[&_.seat-name]:max-w-20 [@media(max-height:44rem)]:[&_.seat-name]:text-base',
  },
};

export function SeatRow(facts: SeatFacts) {
  const game = findGame(facts.state.game);
  const layout = game?.seats;
  // An unknown game, or one that defines no seats, gets no row at all.
  if (!layout) return null;
  const players = getSeatedPlayers(facts.state);
  // In "row", two players keep full size and a third shrinks all badges to 0.66. In "small-row"
  // that takes five players and a screen at most 44rem high.
  const many = manySeats[layout];
  // The "vs" is put before the second player, so with two players it stands between them. In
  // "small-row" a badge takes at most a quarter of the width, which lets four share a line.
  return (
    <div
      className={joinClasses(
        'pointer-events-auto relative z-1 flex px-3 pt-5 pb-1',
        rowClasses[layout],
        game.board?.place === 'play-area' && 'seats-of-board',
        many && players.length >= many.from && many.className,
      )}
    >
      {players.map((player, index) => (
        <Fragment key={player.id}>
          {layout === 'versus' && index === 1 && (
            <span className="font-display text-2xl text-white drop-shadow-[0_2px_0_rgb(16_41_77/0.7)]">
              vs
            </span>
          )}
          <div className={layout === 'small-row' ? 'max-w-1/4 scale-90' : undefined}>
            <Seat {...facts} player={player} />
          </div>
        </Fragment>
      ))}
    </div>
  );
}
