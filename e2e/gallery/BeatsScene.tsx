/*
 * Renders the disco's music offline and records what the beat detector reports at regular moments
 * of it. The component draws nothing: once mounted, it puts a function on `window` for a script to
 * call and await.
 */
import { useEffect } from 'react';
import { getGameAudioPlaybackUrl } from '#core/audio/gameAudio.ts';
import { BeatDetector } from '#features/game/disco-party/beatLevels.ts';
import {
  createDiscoAnalyser,
  discoMusicUrl,
  preloadDiscoPartyMusic,
  readBeat,
} from '#features/game/disco-party/music.ts';

declare global {
  interface Window {
    /** What the disco's lights get from its whole music, 60 times a second. */
    readDiscoHits: () => Promise<{ time: number; hit: number }[]>;
  }
}

async function readDiscoHits() {
  await preloadDiscoPartyMusic();
  const file = await (await fetch(getGameAudioPlaybackUrl(discoMusicUrl))).arrayBuffer();
  const sampleRate = 48_000;
  // Decoding resamples to the rate of its context, so `music.length` counts frames at 48,000 per
  // second and gives the next context the right length. This context of one frame is never
  // rendered.
  const music = await new OfflineAudioContext(2, 1, sampleRate).decodeAudioData(file);
  // Rendered without a clock, so that a busy machine changes nothing.
  const context = new OfflineAudioContext(2, music.length, sampleRate);
  const source = new AudioBufferSourceNode(context, { buffer: music });
  const analyser = createDiscoAnalyser(context);
  source.connect(analyser).connect(context.destination);
  source.start();
  const detector = new BeatDetector();
  const hits: { time: number; hit: number }[] = [];
  // All pauses are booked before rendering starts, because a suspension must lie ahead of the
  // rendered position. One at or past the end would be rejected, hence the margin of 0.1 seconds.
  for (let time = 1 / 60; time < music.duration - 0.1; time += 1 / 60) {
    context.suspend(time).then(() => {
      // Rendering stands still until `resume`, so the reading belongs to this moment. The actual
      // time is stored, as pauses fall on whole blocks of audio frames.
      hits.push({ time: context.currentTime, hit: readBeat(analyser, detector).hit });
      context.resume();
    });
  }
  await context.startRendering();
  return hits;
}

/** The disco's music without its dancers. */
export function BeatsScene() {
  useEffect(() => {
    window.readDiscoHits = readDiscoHits;
  }, []);
  return null;
}
