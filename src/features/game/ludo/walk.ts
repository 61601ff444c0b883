import { isAtLudoBase, isInLudoHome, type LudoLastMove, type LudoState } from '#rules/ludo/ludo.ts';
import { ludoCaptureFlashMs, ludoStepHopMs } from '#rules/ludo/timing.ts';
import type { UserId } from '#rules/records/ids.ts';
import { getLudoStepPath, type LudoPoint, rotateLudoCorner } from './geometry.ts';
import type { LudoSound } from './sounds.ts';

/** One step of a move's animation. */
export interface LudoWalk {
  moverKey: string;
  path: readonly LudoPoint[];
  /** Index of the path's point that the token moves to; null once it has arrived. */
  step: number | null;
  capturedKeys: readonly string[];
  /** Captured tokens wait on their square, then move to their yards. */
  captured: 'hold' | 'return' | 'home';
}

export interface LudoMotion {
  /** Overrides the token's position in the state. */
  point?: LudoPoint;
  kind: 'step' | 'hold' | 'capture' | 'glide';
}

interface WalkMoment {
  /** Since the start of the move. */
  atMs: number;
  /** Null: the board shows the state's positions. */
  walk: LudoWalk | null;
  sound?: LudoSound;
}

/** Identifies a token within the match. */
export const ludoTokenKey = (playerId: UserId, tokenIndex: number) => `${playerId}:${tokenIndex}`;

export const getLudoMoveKey = (move: LudoLastMove | null) =>
  move && `${move.at}:${ludoTokenKey(move.userId, move.tokenIndex)}`;

/** Animation steps and sounds of the state's last move, in order of time. */
export function planLudoWalk(
  { lastMove, matchWinnerUserId, players }: LudoState,
  quarterTurns: number,
): WalkMoment[] {
  const mover = players.find(({ id }) => id === lastMove?.userId);
  if (!lastMove || !mover) return [];
  const { captured, from, to, tokenIndex } = lastMove;
  const corner = rotateLudoCorner(mover.colorIndex, quarterTurns);
  const path = getLudoStepPath(corner, tokenIndex, from, to);
  const capturedKeys = captured.map((token) => ludoTokenKey(token.userId, token.tokenIndex));
  const hasCaptured = capturedKeys.length > 0;
  const flightStartsMs = Math.max(1, path.length - 2) * ludoStepHopMs;
  const flightEndsMs = flightStartsMs + ludoCaptureFlashMs;
  const arrivesMs = path.length * ludoStepHopMs;

  const showAt = (atMs: number): LudoWalk | null => {
    const hasLanded = !hasCaptured || atMs >= flightEndsMs;
    if (atMs >= arrivesMs && hasLanded) return null;
    return {
      moverKey: ludoTokenKey(mover.id, tokenIndex),
      path,
      step: atMs >= arrivesMs ? null : Math.floor(atMs / ludoStepHopMs),
      capturedKeys,
      captured: hasLanded ? 'home' : atMs >= flightStartsMs ? 'return' : 'hold',
    };
  };
  const moments: { atMs: number; sound?: LudoSound }[] = path.map((_, step) => ({
    atMs: step * ludoStepHopMs,
    sound: isAtLudoBase(from) ? 'entry' : 'step',
  }));
  const isSafeHome = isInLudoHome(to) && !hasCaptured && !matchWinnerUserId;
  moments.push({ atMs: arrivesMs, sound: isSafeHome ? 'home' : undefined });
  if (hasCaptured) moments.push({ atMs: flightStartsMs, sound: 'capture' }, { atMs: flightEndsMs });
  return moments.sort((a, b) => a.atMs - b.atMs).map((moment) => ({ ...moment, walk: showAt(moment.atMs) }));
}

export function getLudoMotion(walk: LudoWalk | null, key: string): LudoMotion {
  if (walk?.moverKey === key && walk.step !== null) return { kind: 'step', point: walk.path[walk.step] };
  if (!walk?.capturedKeys.includes(key) || walk.captured === 'home') return { kind: 'glide' };
  return walk.captured === 'hold' ? { kind: 'hold', point: walk.path.at(-1) } : { kind: 'capture' };
}
