/*
 * Works out which sounds a new table state calls for and plays them at the right moment. The pure
 * part compares lives, shot key and phase with what was heard of the state before and returns cues
 * with delays; the hook keeps that memory in a ref, feeds each new state through the comparison
 * and plays or schedules the result. Because the memory is replaced on each run, a repeated state
 * yields no second sound.
 */
import { useEffect, useRef } from 'react';
import { createCuePlayer, type SoundCue } from '#board-kit/soundCues.ts';
import { preloadGameAudioUrls, unlockGameAudioPlayback } from '#core/audio/gameAudio.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { TableArenaState } from '#rules/table-arena/state.ts';
import {
  type TableArenaPhase,
  tableArenaImpactDelayMs,
  tableArenaShotKey,
} from '#rules/table-arena/timing.ts';

const cues = {
  fire: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/fire-revolver.wav'),
    gain: 0.9,
    cooldownMs: 120,
  },
  blank: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/blank-fire-revolver.wav'),
    gain: 0.85,
    cooldownMs: 120,
  },
  load: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/load-revolver.wav'),
    gain: 0.8,
    cooldownMs: 500,
  },
  die: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/die-effect.wav'),
    gain: 0.9,
    cooldownMs: 200,
  },
  hit: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/hit-damage.wav'),
    gain: 0.85,
    cooldownMs: 150,
  },
  pickup: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/pickup-gun.wav'),
    gain: 0.8,
    cooldownMs: 400,
  },
  place: {
    url: gameMediaUrl('src/features/game/table-arena/download/audio/place-gun.wav'),
    gain: 0.8,
    cooldownMs: 400,
  },
} satisfies Record<string, SoundCue>;

export type TableArenaCue = keyof typeof cues;

export const ambientUrl = gameMediaUrl('src/features/game/table-arena/download/audio/music-background.mp3');
export const ambientGain = 0.16;

/** The sound of a hit follows the shot after this time. */
const hitAfterMs = 80;
/**
 * Counts from the sound of the shot, which for a shot at oneself already waits
 * `tableArenaImpactDelayMs`.
 */
const selfHitAfterMs = 120;

export const unlockTableArenaAudio = () => unlockGameAudioPlayback(cues.fire.url);

export const playTableArenaSound = createCuePlayer(cues);

export interface TimedCue {
  cue: TableArenaCue;
  afterMs: number;
}

/** What can be heard of a state; the next state is compared with it. */
export interface HeardTable {
  lives: ReadonlyMap<UserId, number>;
  shotKey: string | null;
  phase: TableArenaPhase;
}

/** The sounds of a new state. `last` is null for the first one, whose past is silent. */
export function soundsOf(
  { lastShot, players, shellsRemaining }: TableArenaState,
  phase: TableArenaPhase,
  last: HeardTable | null,
): { heard: HeardTable; sounds: TimedCue[] } {
  // Built from the new state alone, so it can serve as `last` in the next call.
  const heard: HeardTable = {
    lives: new Map(players.map(({ id, lives }) => [id, lives])),
    shotKey: tableArenaShotKey(lastShot, shellsRemaining),
    phase,
  };
  const sounds: TimedCue[] = [];
  const isAtSelf = lastShot !== null && lastShot.shooterUserId === lastShot.targetUserId;
  for (const { id, isAlive, lives } of players) {
    // A player without earlier lives counts as having had 0, so the first state and newcomers make
    // no hit sound. Only a drop is heard: 3 to 2 passes, 2 to 2 does not.
    if (lives >= (last?.lives.get(id) ?? 0)) continue;
    const isOwnShot = isAtSelf && lastShot.targetUserId === id;
    const afterMs = isOwnShot ? tableArenaImpactDelayMs + selfHitAfterMs : hitAfterMs;
    sounds.push({ cue: isAlive ? 'hit' : 'die', afterMs });
  }
  // The shot stays in later states, so the key must differ from the one heard before. With `last`
  // null, a shot already fired when the table opens stays silent.
  if (last && lastShot && heard.shotKey !== last.shotKey) {
    const afterMs = isAtSelf ? tableArenaImpactDelayMs : 0;
    sounds.push({ cue: lastShot.shell === 'live' ? 'fire' : 'blank', afterMs });
  }
  // The one cue that the first state can give, since the reveal is still going on then.
  if (phase === 'loadReveal' && last?.phase !== phase) sounds.push({ cue: 'load', afterMs: 0 });
  return { heard, sounds };
}

export function useTableArenaSounds(state: TableArenaState, phase: TableArenaPhase) {
  const heard = useRef<HeardTable | null>(null);
  const timers = useRef(new Set<ReturnType<typeof setTimeout>>());

  useEffect(() => {
    void preloadGameAudioUrls(Object.values(cues).map(({ url }) => url));
    // The set itself stays the same, so the cleanup also reaches timers added after this line.
    const pending = timers.current;
    return () => pending.forEach(clearTimeout);
  }, []);

  // Has no cleanup of its own: a state that arrives during a delay must not cut off the shot or
  // hit still waiting.
  useEffect(() => {
    const next = soundsOf(state, phase, heard.current);
    heard.current = next.heard;
    for (const { afterMs, cue } of next.sounds) {
      if (afterMs === 0) {
        playTableArenaSound(cue);
        continue;
      }
      const timer = setTimeout(() => {
        // Keeps only waiting timers in the set.
        timers.current.delete(timer);
        playTableArenaSound(cue);
      }, afterMs);
      timers.current.add(timer);
    }
  }, [state, phase]);
}
