/*
 * Draws the ludo match and turns the viewer's clicks into moves. Each new state passes through two
 * hooks: one yields the walk along which tokens are shown, the other rolls the die on its canvas.
 * What the viewer may do, and when the winner is announced, depends on both the state and these
 * animations. Moves leave through `sendMove`, and the board changes only when new props come back.
 */
import { useEffect, useRef } from 'react';
import { BoardGameFrame } from '#board-kit/BoardGameFrame.tsx';
import type { BoardProps } from '#board-kit/boardProps.ts';
import { findLudoPlayer, getLudoMoves, type LudoState } from '#rules/ludo/ludo.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Confetti } from './Confetti.tsx';
import { useDieRoll } from './die/useDieRoll.ts';
import type { LudoMoves } from './game.ts';
import { getLudoBoardQuarterTurns, getLudoTokenPosition, rotateLudoCorner } from './geometry.ts';
import { PlayerCorner } from './PlayerCorner.tsx';
import { placeAt } from './place.ts';
import { LudoRollPrompt } from './RollPrompt.tsx';
import { LudoSurface } from './Surface.tsx';
import { playLudoSound, preloadLudoSounds, useLudoMusic } from './sounds.ts';
import { LudoToken } from './Token.tsx';
import { getLudoTokenLabel } from './tokenLabel.ts';
import { useLudoWalk } from './useLudoWalk.ts';
import { getLudoMotion, ludoTokenKey } from './walk.ts';
import './ludo.css';
import './tokens.css';

export { unlockLudoAudio as unlockAudio } from './sounds.ts';
export { LudoTutorial as Tutorial } from './Tutorial.tsx';

/** Plays the final sound once, and only if the match ends while the board is mounted. */
function useEndSound(winnerId: UserId | null, selfId: UserId | undefined) {
  // Starts with the winner of the first render, so a board opened after the end stays silent.
  // During a match it starts as null, and the later change to a winner is what triggers the sound.
  const heardWinner = useRef(winnerId);
  useEffect(() => {
    if (!winnerId || heardWinner.current === winnerId) return;
    // Noted before the check of `selfId`, so a later change of the viewer can't play the sound for
    // the same winner.
    heardWinner.current = winnerId;
    // A viewer without a seat hears neither sound.
    if (selfId) playLudoSound(winnerId === selfId ? 'win' : 'loss');
  }, [winnerId, selfId]);
}

export function Board({
  state,
  currentUserId,
  matchStarted,
  paused,
  nameByPlayerId,
  roomPlayers,
  sendMove,
}: BoardProps<LudoState, LudoMoves>) {
  const dieCanvas = useRef<HTMLCanvasElement>(null);
  // Null for a spectator, who then gets no turn, no movable tokens and no final sound.
  const self = currentUserId ? findLudoPlayer(state, currentUserId) : null;
  // Every corner below is rotated by this same number. Surface, avatars, tokens and walk must
  // share it, or tokens would leave the yards and tracks drawn for their colour.
  const quarterTurns = getLudoBoardQuarterTurns(self?.colorIndex ?? null);
  const { isAtRest, walk } = useLudoWalk(state, quarterTurns);
  const isRolling = useDieRoll(dieCanvas, state);
  const isPlaying = state.status === 'playing';
  const isMyTurn = isPlaying && self !== null && state.currentTurnUserId === self.id;
  // Unlike `canMove`, this does not wait for the walk: the next roll is allowed while a token is
  // still on its way.
  const canRoll = isMyTurn && state.phase === 'rolling' && !isRolling && !paused;
  // Movable tokens would reveal the number during the die's animation.
  const canMove = isMyTurn && state.phase === 'moving' && !isRolling && isAtRest && !paused;
  // Holds the indexes of the viewer's own tokens that have a legal move with this die. With moves
  // for tokens 0 and 2 it is [0, 2]: those two get a click handler and the others null. When it is
  // empty, the prompt asks the viewer to wait.
  const movable = canMove
    ? getLudoMoves(state, self.id, state.diceValue).map(({ tokenIndex }) => tokenIndex)
    : [];
  /** Null until the last token has arrived. */
  const winnerId = isPlaying || !isAtRest ? null : state.matchWinnerUserId;
  const roll = () => sendMove('ludo:roll');

  useEffect(() => {
    preloadLudoSounds();
  }, []);
  // Music is wanted only during a running match, so a pause or the end of play turns this off.
  useLudoMusic(matchStarted && isPlaying && !paused);
  // Gets the delayed winner rather than the one in the state, so that the sound does not come
  // before the last token has arrived.
  useEndSound(winnerId, self?.id);

  // Tokens are keyed by player and index, so an element survives a move and can be animated from
  // place to place. The die is only marked as disabled and still receives clicks, which is why its
  // handler checks `canRoll` again.
  return (
    <BoardGameFrame
      matchStarted={matchStarted}
      controls={
        <LudoRollPrompt isMyTurn={isMyTurn} canRoll={canRoll} canMove={movable.length > 0} onRoll={roll} />
      }
    >
      <div dir="ltr" className="ludo-board">
        <LudoSurface
          quarterTurns={quarterTurns}
          takenColors={state.players.map(({ colorIndex }) => colorIndex).join()}
        />
        {state.players.map((player) => (
          <PlayerCorner
            key={player.id}
            state={state}
            player={player}
            corner={rotateLudoCorner(player.colorIndex, quarterTurns)}
            name={nameByPlayerId.get(player.id) || player.userId}
            isWinner={winnerId === player.id}
            isAway={roomPlayers.get(player.id)?.isConnected === false}
          />
        ))}
        {state.players.map(({ colorIndex, id, tokens }) =>
          tokens.map(({ index, progress }) => (
            <LudoToken
              key={ludoTokenKey(id, index)}
              colorIndex={colorIndex}
              label={getLudoTokenLabel(colorIndex, { index, progress })}
              point={getLudoTokenPosition(rotateLudoCorner(colorIndex, quarterTurns), index, progress)}
              motion={getLudoMotion(walk, ludoTokenKey(id, index))}
              onSelect={
                id === self?.id && movable.includes(index) ? () => sendMove('ludo:move', index) : null
              }
              isCelebrating={winnerId === id}
            />
          )),
        )}
        {walk?.captured === 'return' && (
          <div className="ludo-burst" style={placeAt(walk.path.at(-1)!)}>
            <span />
          </div>
        )}
        {winnerId && <Confetti />}
        <button
          type="button"
          className="ludo-die"
          aria-label={`تاس ${state.lastRoll?.value ?? ''}`}
          // Not `disabled`: the keyboard's focus would be lost after every roll.
          aria-disabled={!canRoll}
          data-rolling={isRolling ? '' : undefined}
          onClick={() => canRoll && roll()}
        >
          {canRoll && <span className="ludo-die-ring" />}
          <canvas ref={dieCanvas} />
        </button>
      </div>
    </BoardGameFrame>
  );
}
