/*
 * Plays the billiards sounds through Web Audio: single clips for events and one looping clip for
 * each rolling ball. Each clip has its own gain node, which leads into a shared master gain and a
 * compressor. The hook creates one controller for a mounted board and hands it out through a ref.
 * Inside the controller, sync reacts to settings, volume ducking, page visibility and pauses by
 * setting the master volume and stopping the loops. Without an audio context the controller still
 * works but stays silent.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { useMusicLoop } from '#board-kit/useMusicLoop.ts';
import {
  ensureGameAudioContext,
  getGameAudioBuffer,
  preloadGameAudioUrls,
  unlockGameAudioPlayback,
} from '#core/audio/gameAudio.ts';
import { getEffectiveSoundVolume, subscribeVolumeDucking } from '#core/audio/volume.ts';
import { settingsStore } from '#core/settings/store.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { wakeAudioContext } from '#media/soundPlayback.ts';
import type { BilliardsBall, BilliardsSoundListener } from '#rules/billiards/billiards.ts';

const billiardsSounds = {
  strike: { url: gameMediaUrl('src/features/game/billiards/download/audio/strike.wav'), gain: 0.58 },
  ball: { url: gameMediaUrl('src/features/game/billiards/download/audio/ball.wav'), gain: 0.45 },
  rail: { url: gameMediaUrl('src/features/game/billiards/download/audio/rail.wav'), gain: 0.85 },
  pocket: { url: gameMediaUrl('src/features/game/billiards/download/audio/pocket.wav'), gain: 0.7 },
  turn: { url: gameMediaUrl('src/features/game/billiards/download/audio/turn.wav'), gain: 0.6 },
  pull: { url: gameMediaUrl('src/features/game/billiards/download/audio/pull.wav'), gain: 0.24 },
};
const rollingUrl = gameMediaUrl('src/features/game/billiards/download/audio/rolling.wav');
const musicUrl = gameMediaUrl('src/features/game/billiards/download/audio/music-background.mp3');
const musicGain = 0.4;

/** Speeds in table units per second. */
const slowestAudibleHit = 8;
const slowestAudibleRoll = 3;

export const unlockBilliardsAudio = () => unlockGameAudioPlayback(billiardsSounds.strike.url);

export interface BilliardsSoundController {
  /** Returns whether the sound was played. */
  cue(name: keyof typeof billiardsSounds, scale?: number): boolean;
  contact: BilliardsSoundListener;
  /** The balls that are moving now. */
  roll(balls: readonly BilliardsBall[]): void;
  /** Identifies the user's running turn; null while it is not his. Its sound is played once, as soon as possible. */
  turn(key: string | null): void;
  setPaused(isPaused: boolean): void;
  dispose(): void;
}

interface RollingSound {
  source: AudioBufferSourceNode;
  gain: GainNode;
}

function createBilliardsSounds(): BilliardsSoundController {
  const context = ensureGameAudioContext();
  const master = context?.createGain();
  const compressor = context?.createDynamicsCompressor();
  if (context && master && compressor) master.connect(compressor).connect(context.destination);
  // Loops by ball number. A ball has an entry only until its loop begins to fade out.
  const rolling = new Map<number, RollingSound>();
  let isPaused = false;
  let isDisposed = false;
  // The turn that should be announced, next to the last one whose sound really played. While they
  // differ, each further trigger tries again.
  let turnKey: string | null = null;
  let announcedTurn: string | null = null;

  const isActive = () => !isDisposed && !isPaused && !document.hidden;

  function play(buffer: AudioBuffer, volume: number, loop = false, pitch = 1): RollingSound | null {
    if (!context || !master) return null;
    // A buffer source can be started only once, so each playback needs a new one. Its nodes are
    // disconnected when it ends, which for a loop happens after stop.
    const source = context.createBufferSource();
    const gain = context.createGain();
    source.buffer = buffer;
    source.loop = loop;
    source.playbackRate.value = pitch;
    gain.gain.value = volume;
    source.connect(gain).connect(master);
    source.addEventListener('ended', () => {
      source.disconnect();
      gain.disconnect();
    });
    // Loops in step would sound like one.
    source.start(0, loop ? Math.random() * buffer.duration : 0);
    return { source, gain };
  }

  // Nothing is queued: if the clip is not loaded, the board is paused or hidden, or the context is
  // not running, the sound is lost and the result is false. Callers that need the sound try again
  // later.
  function cue(name: keyof typeof billiardsSounds, scale = 1, pitch = 1): boolean {
    const { url, gain } = billiardsSounds[name];
    const buffer = getGameAudioBuffer(url);
    if (!buffer || !isActive() || context?.state !== 'running') return false;
    return play(buffer, gain * scale, false, pitch) !== null;
  }

  function announceTurn() {
    if (turnKey && turnKey !== announcedTurn && cue('turn')) announcedTurn = turnKey;
  }

  function stopRolling(number: number, { gain, source }: RollingSound) {
    rolling.delete(number);
    if (!context) return;
    // An abrupt stop would click. The level falls with a time constant of 15 ms and the source
    // stops after 60 ms, when about 2 % of the volume is left.
    gain.gain.setTargetAtTime(0, context.currentTime, 0.015);
    source.stop(context.currentTime + 0.06);
  }

  // Expects the complete list on each call: a ball that is missing from it or has become too slow
  // loses its loop. An empty list therefore silences all of them.
  function roll(balls: readonly BilliardsBall[]) {
    const buffer = getGameAudioBuffer(rollingUrl);
    const moving = new Set<number>();
    if (buffer && context?.state === 'running' && isActive()) {
      for (const { number, vx, vy } of balls) {
        const speed = Math.hypot(vx, vy);
        if (speed < slowestAudibleRoll) continue;
        // A new loop starts at volume 0 and glides to its level below, so it does not begin with a
        // click.
        const sound = rolling.get(number) ?? play(buffer, 0, true);
        if (!sound) continue;
        moving.add(number);
        rolling.set(number, sound);
        // The volume grows with the root of the speed: 0.17 at 212.5 units per second, and 0.34
        // from 850 upwards.
        const volume = 0.34 * Math.min(1, Math.sqrt(speed / 850));
        sound.gain.gain.setTargetAtTime(volume, context.currentTime, 0.035);
      }
    }
    for (const [number, sound] of rolling) {
      if (!moving.has(number)) stopRolling(number, sound);
    }
  }

  function sync() {
    if (master) master.gain.value = isActive() ? getEffectiveSoundVolume() : 0;
    if (!isActive()) return roll([]);
    if (context) wakeAudioContext(context);
    announceTurn();
  }

  const urls = [rollingUrl, ...Object.values(billiardsSounds).map(({ url }) => url)];
  // The turn can begin before its clip is loaded or before the browser lets the context run. Both
  // the end of the preload and the context's state change therefore try the announcement again.
  preloadGameAudioUrls(urls).then(announceTurn);
  const unfollow = [settingsStore.subscribe(sync), subscribeVolumeDucking(sync)];
  document.addEventListener('visibilitychange', sync);
  context?.addEventListener('statechange', announceTurn);
  sync();

  return {
    cue,
    contact(kind, speed) {
      // Many equal clicks at once, as in a break, would sound like a single loud one.
      const pitch = 0.94 + 0.12 * Math.random();
      // A pocket sounds equally loud at any speed. For other hits the scale is 0.72 at a speed of
      // 262.5 and reaches its limit of 1 at about 639; below 8 they are silent.
      if (kind === 'pocket') cue('pocket');
      else if (speed >= slowestAudibleHit) cue(kind, Math.min(1, 0.22 + Math.sqrt(speed / 1050)), pitch);
    },
    roll,
    turn(key) {
      turnKey = key;
      announceTurn();
    },
    setPaused(next) {
      isPaused = next;
      sync();
    },
    dispose() {
      // Set first, so that isActive is false from here on. A preload that finishes later then
      // plays nothing.
      isDisposed = true;
      roll([]);
      for (const stopFollowing of unfollow) stopFollowing();
      document.removeEventListener('visibilitychange', sync);
      context?.removeEventListener('statechange', announceTurn);
      master?.disconnect();
      compressor?.disconnect();
    },
  };
}

/** The reference is empty before the board is mounted and after it is gone. */
export function useBilliardsSounds(
  playing: boolean,
  paused: boolean,
): RefObject<BilliardsSoundController | null> {
  const sounds = useRef<BilliardsSoundController>(null);
  useMusicLoop(musicUrl, musicGain, playing && !paused);

  useEffect(() => {
    const controller = createBilliardsSounds();
    sounds.current = controller;
    return () => {
      sounds.current = null;
      controller.dispose();
    };
  }, []);

  // Declared after the effect that creates the controller, because effects run in order and the
  // ref must be filled when the first pause value is passed on.
  useEffect(() => sounds.current?.setPaused(paused), [paused]);
  return sounds;
}
