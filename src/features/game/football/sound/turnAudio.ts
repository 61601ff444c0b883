/*
 * Keeps the crowd, the turn announcement, the ticking clock and the win cue in step with the
 * match. Callers pass a snapshot again and again; module-level flags remember what has been
 * played, so repeated calls don't repeat a cue. The page's visibility and volume ducking are
 * handled by listeners that the first call installs.
 */
import { subscribeVolumeDucking } from '#core/audio/volume.ts';
import type { UserId } from '#rules/records/ids.ts';
import { levelCrowd, muteCrowd, resumeCrowd, startCrowd, stopCrowd } from './crowd.ts';
import { playFootballCue } from './cues.ts';
import { finishFades } from './fades.ts';
import { levelTension, resetTension } from './tension.ts';
import { resetTurnClock, startTurnClock, stopTurnClock } from './turnClock.ts';

export interface TurnAudioInput {
  status: string;
  currentUserId: UserId | null;
  currentTurnUserId: UserId | null;
  /** ISO time; null without a turn. */
  turnStartedAt: string | null;
  turnDurationSeconds: number;
  matchWinnerUserId: UserId | null;
  /** The match's clock. */
  nowMs: number;
}

const warningMs = 7000;
const winDelayMs = 450;

let announcedTurn: string | null = null;
let isFinishHandled = false;
let isListening = false;

/** The listeners stay for the life of the page. */
function listen() {
  if (isListening) return;
  isListening = true;
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) return resumeCrowd();
    muteCrowd();
    stopTurnClock();
    // Must follow stopTurnClock, which begins a fade: without animation frames that fade would
    // hang, and the clock would tick on.
    finishFades();
  });
  subscribeVolumeDucking(() => {
    levelCrowd();
    levelTension();
  });
}

/** Announces the viewer's turn and counts down its last seconds. */
function followTurn({ currentTurnUserId, nowMs, turnDurationSeconds, turnStartedAt }: TurnAudioInput) {
  if (!turnStartedAt) return stopTurnClock();
  // The start time is part of the key, so two turns of the same player in a row are both
  // announced.
  const turn = `${currentTurnUserId}:${turnStartedAt}`;
  if (turn !== announcedTurn) {
    announcedTurn = turn;
    playFootballCue('yourTurn');
  }
  // A 30 s turn that began 24 s ago has 6000 ms left, which is under the limit, so the clock
  // starts.
  const remaining = turnDurationSeconds * 1000 - (nowMs - Date.parse(turnStartedAt));
  if (remaining <= 0) stopTurnClock();
  else if (remaining <= warningMs && !document.hidden) startTurnClock(turn);
}

/** Call it at every change of the turn and several times a second. */
export function updateFootballTurnAudio(input: TurnAudioInput) {
  const { currentTurnUserId, currentUserId, matchWinnerUserId, nowMs, status, turnStartedAt } = input;
  listen();
  const isPlaying = status === 'playing';
  if (isPlaying) {
    isFinishHandled = false;
    startCrowd();
  } else {
    stopCrowd();
  }
  const hasStarted = !turnStartedAt || nowMs >= Date.parse(turnStartedAt);
  if (isPlaying && currentUserId && currentUserId === currentTurnUserId && hasStarted) {
    followTurn(input);
  } else {
    announcedTurn = null;
    stopTurnClock();
  }
  // Finished states may keep arriving; the flag lets the win cue be scheduled once, until play
  // resumes or the board is left.
  if (status !== 'finished' || isFinishHandled) return;
  isFinishHandled = true;
  if (matchWinnerUserId && matchWinnerUserId === currentUserId) {
    setTimeout(() => playFootballCue('wins'), winDelayMs);
  }
}

/** Call it when the board is left. */
export function resetFootballAudio() {
  stopCrowd(0);
  resetTurnClock();
  resetTension();
  announcedTurn = null;
  isFinishHandled = false;
}
