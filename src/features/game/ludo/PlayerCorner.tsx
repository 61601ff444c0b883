/*
 * Shows one player at a corner of the board, with a ring that runs down while it is their turn.
 * The remaining time is not stored: it is computed from the turn's start in the state and the game
 * clock whenever the ring is drawn. A timer inside the ring causes those drawings, so the rest of
 * the corner is not rendered for each tick.
 */
import { useEffect, useReducer } from 'react';
import { getGameNow } from '#core/match/clock.ts';
import { useAvatarPicture } from '#people/avatar/avatarPicture.ts';
import {
  countLudoTokensHome,
  type LudoPlayer,
  type LudoState,
  ludoTokensPerPlayer,
} from '#rules/ludo/ludo.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { SpriteIcon } from '#ui/pictures/SpriteIcon.tsx';
import {
  getLudoAvatarAnchor,
  getLudoColor,
  getLudoYardCenter,
  ludoYardRadius,
  timerArcPath,
} from './geometry.ts';
import { placeAt } from './place.ts';

const longestName = 12;
const clockPeriodMs = 250;

/** Remaining fraction of the turn's time, from 1 to 0. */
function getLudoTurnFraction(state: LudoState, now: number): number {
  const { status, turnDurationSeconds, turnStartedAt } = state;
  // An empty ring stands for every case without a running clock. The check of the duration also
  // avoids a division by zero below.
  if (status !== 'playing' || !turnStartedAt || turnDurationSeconds <= 0) return 0;
  // With a turn of 30 seconds that began 12 seconds ago, 0.4 has passed and 0.6 remains.
  const passed = (now - Date.parse(turnStartedAt)) / (turnDurationSeconds * 1000);
  // Overdue turns stay at 0, and a start that lies ahead of `now` stays at 1.
  return Math.min(1, Math.max(0, 1 - passed));
}

/** Remaining time, as a ring around the yard of the player on turn. */
function TurnClock({ state, corner, color }: { state: LudoState; corner: number; color: string }) {
  // The count itself is not read. Changing it forces a render, which reads the clock anew.
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    // The ring is mounted only for the player on turn, so no other corner keeps a timer, and the
    // cleanup stops this one when the turn passes on.
    const timer = setInterval(redraw, clockPeriodMs);
    return () => clearInterval(timer);
  }, []);
  // Ten units more than the ring's radius, so that the outer half of its line is not cut off by
  // the edge of the picture.
  const size = ludoYardRadius + 10;
  return (
    <div className="ludo-turn" style={placeAt(getLudoYardCenter(corner))}>
      <span className="ludo-turn-glow" style={{ color }} />
      <svg viewBox={`${-size} ${-size} ${2 * size} ${2 * size}`} aria-hidden>
        <path d={timerArcPath({ x: 0, y: 0 }, ludoYardRadius, getLudoTurnFraction(state, getGameNow()))} />
      </svg>
    </div>
  );
}

interface PlayerCornerProps {
  state: LudoState;
  player: LudoPlayer;
  corner: number;
  name: string;
  isWinner: boolean;
  /** Disconnected, or gone for good. */
  isAway: boolean;
}

/** A player's avatar, name and number of tokens at home, with the turn's clock. */
export function PlayerCorner({ state, player, corner, name, isAway, isWinner }: PlayerCornerProps) {
  const { shown, handleError } = useAvatarPicture(player.avatarUrl, player.id);
  const isOnTurn = state.status === 'playing' && state.currentTurnUserId === player.id;
  // Spreading splits by code points, so the cut can't break an emoji's surrogate pair in two. A
  // name of 12 stays whole; one of 13 shows its first 12 and an ellipsis.
  const letters = [...name];
  const shortName = letters.length > longestName ? `${letters.slice(0, longestName).join('')}…` : name;
  const { ring } = getLudoColor(player.colorIndex);
  return (
    <>
      {isOnTurn && <TurnClock state={state} corner={corner} color={ring} />}
      <div
        className={joinClasses('ludo-player', isAway && 'is-away')}
        style={placeAt(getLudoAvatarAnchor(corner))}
        data-side={corner < 2 ? 'top' : 'bottom'}
      >
        <img
          src={shown}
          alt=""
          className="ludo-avatar"
          style={{ borderColor: ring }}
          draggable={false}
          onError={handleError}
        />
        {isWinner && (
          <span className="ludo-crown">
            <SpriteIcon name="owner" size={30} />
          </span>
        )}
        <span dir="auto" className="ludo-name">
          {shortName}
        </span>
        <span className="ludo-count">
          {countLudoTokensHome(player)}/{ludoTokensPerPlayer}
        </span>
      </div>
    </>
  );
}
