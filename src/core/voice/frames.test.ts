/*
 * Checks the sample conversions against exact numbers and the frame scheduling against a fake
 * audio context whose clock the tests set by hand. The fake nodes record the times passed to
 * `start`, so a dropped frame shows as a missing entry.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { playPcmFrame, stopPcmPlayback } from './framePlayback.ts';
import { floatToPcm16, pcm16ToFloat, resampleLinear } from './pcm.ts';

describe('samples', () => {
  it.each([
    [-1, -32768],
    [1, 32767],
    [1.5, 32767],
    [-2, -32768],
    [0.00004, 1],
    [-0.00004, -1],
  ])('turns %d into %d', (sample, expected) => {
    expect([...new Int16Array(floatToPcm16(Float32Array.of(sample)))]).toEqual([expected]);
  });

  it('reads whole samples only', () => {
    // Little-endian 0x8000 is -32768 and 0x4000 is 16384, hence -1 and 0.5; the fifth byte is half
    // a sample and is ignored.
    const bytes = Uint8Array.of(0x00, 0x80, 0x00, 0x40, 0x7f).buffer;
    expect([...pcm16ToFloat(bytes)]).toEqual([-1, 0.5]);
  });

  it.each([
    [1024, 48_000, 16_000, 341],
    [2880, 48_000, 16_000, 960],
    [2646, 44_100, 16_000, 960],
    [960, 16_000, 48_000, 2880],
    [1, 48_000, 16_000, 1],
    [0, 48_000, 16_000, 0],
  ])('stretches %d samples from %d to %d Hz into %d', (length, from, to, expected) => {
    const ramp = Float32Array.from({ length }, (_, index) => index);
    const output = resampleLinear(ramp, from, to);
    expect(output).toHaveLength(expected);
    for (const [index, sample] of output.entries()) {
      // On the ramp a sample equals its index, so each output must equal its position in the
      // input: from 48,000 to 16,000 Hz, output 5 is 15.
      expect(sample).toBeCloseTo(Math.min(length - 1, (index * from) / to), 1);
    }
  });
});

describe('frames', () => {
  /** Start time of each frame in seconds. */
  let starts: number[];
  const context = { currentTime: 0, sampleRate: 16_000, destination: {} };
  // 960 samples of two bytes, 60 ms at 16,000 Hz.
  const frame = new ArrayBuffer(1920);

  // Stands for both the gain node and the sources; `context` lets the playback recognise its gain
  // node and reuse it.
  class Node {
    gain = { value: 1 };
    context = context;
    connect() {}
    disconnect() {}
    stop() {}
    start(time: number) {
      starts.push(time);
    }
  }
  Object.assign(context, {
    createBuffer: (_: number, length: number) => ({
      duration: length / 16_000,
      getChannelData: () => new Float32Array(length),
    }),
  });

  beforeEach(() => {
    // The queues outlive a test, so they are emptied first.
    stopPcmPlayback();
    starts = [];
    vi.stubGlobal('GainNode', Node);
    vi.stubGlobal('AudioBufferSourceNode', Node);
  });

  it.each<[string, arrivals: number[], expected: number[]]>([
    ['join up, however unevenly they come', [0, 0.06, 0.2, 0.2], [0.25, 0.31, 0.37, 0.43]],
    ['start over after a pause', [0, 0.5], [0.25, 0.75]],
    ['start over when they come too late', [0, 0.35], [0.25, 0.6]],
    ['are dropped when too many wait', Array(9).fill(0), [0.25, 0.31, 0.37, 0.43, 0.49, 0.55]],
  ])('%s', (_what, arrivals, expected) => {
    for (const time of arrivals) {
      // The clock starts at 10, so a start time that ignored the current time would show.
      context.currentTime = 10 + time;
      playPcmFrame(context as unknown as AudioContext, 'talker', frame);
    }
    expect(starts.map((start) => Number((start - 10).toFixed(3)))).toEqual(expected);
  });
});
