/*
 * Builds the sound of two discs meeting from a recorded cue and a synthesised layer of filtered
 * noise and decaying tones. A hit passes a rate limit, plays the cue, and then, if the volume is
 * audible and an audio context exists, sends a click and a ring through one shared gain node. That
 * node carries the volume, while one random pitch and one hardness shape both parts. A timer
 * detaches the node once the tones have died away.
 */
import { getEffectiveSoundVolume } from '#core/audio/volume.ts';
import { audibleVolume, wakeAudioContext } from '#media/soundPlayback.ts';
import { footballMaxShotSpeed } from '#rules/football/pitch.ts';
import { clamp } from '#rules/plane.ts';
import { getFootballAudioContext } from '../media.ts';
import { playFootballCue } from './cues.ts';

/** Milliseconds. */
const leastGap = 25;
const clickSeconds = 0.007;
/**
 * Seconds, an upper bound for the tones: the slowest takes 0.16 + 0.08 = 0.24 at full hardness.
 * Raise it along with the partials, or the shared output is cut off early.
 */
const longestDecay = 0.25;

/** What a disc sounds like; `harder` is added at full force. */
const partials = [
  { frequency: 680, gain: 0.45, decay: 0.06, harder: { gain: 0, decay: 0.03 }, wave: 'triangle' },
  { frequency: 2240, gain: 0.65, decay: 0.16, harder: { gain: 0, decay: 0.08 }, wave: 'sine' },
  { frequency: 3880, gain: 0.48, decay: 0.11, harder: { gain: 0, decay: 0.05 }, wave: 'sine' },
  { frequency: 5720, gain: 0.35, decay: 0.07, harder: { gain: 0.2, decay: 0.04 }, wave: 'sine' },
  { frequency: 8350, gain: 0.22, decay: 0.04, harder: { gain: 0.25, decay: 0.02 }, wave: 'sine' },
] as const;

/**
 * Minus infinity lets the first clack through.
 */
let lastClack = -Infinity;

function playClick(context: AudioContext, output: AudioNode, pitch: number, hardness: number) {
  const length = Math.max(1, Math.floor(context.sampleRate * clickSeconds));
  const buffer = context.createBuffer(1, length, context.sampleRate);
  const samples = buffer.getChannelData(0);
  for (let index = 0; index < length; index += 1) {
    // White noise under a squared fall: halfway through, the amplitude is down to a quarter.
    samples[index] = (Math.random() * 2 - 1) * (1 - index / length) ** 2;
  }
  const noise = new AudioBufferSourceNode(context, { buffer });
  const frequency = (3600 + 1400 * hardness) * pitch;
  const band = new BiquadFilterNode(context, { type: 'bandpass', frequency, Q: 4 });
  const gain = context.createGain();
  gain.gain.setValueAtTime(0.75 * (0.6 + 0.4 * hardness), context.currentTime);
  gain.gain.exponentialRampToValueAtTime(0.001, context.currentTime + clickSeconds);
  noise.connect(band).connect(gain).connect(output);
  noise.start();
}

function ring(context: AudioContext, output: AudioNode, pitch: number, hardness: number) {
  const now = context.currentTime;
  for (const partial of partials) {
    const frequency = partial.frequency * pitch;
    const end = now + partial.decay + partial.harder.decay * hardness;
    const tone = new OscillatorNode(context, { type: partial.wave });
    // Starts up to 6% sharp and settles within 6 ms, which gives a hard hit a sharper attack.
    tone.frequency.setValueAtTime(frequency * (1 + 0.06 * hardness), now);
    tone.frequency.exponentialRampToValueAtTime(frequency, now + 0.006);
    const gain = context.createGain();
    gain.gain.setValueAtTime(partial.gain + partial.harder.gain * hardness, now);
    // An exponential ramp can't reach zero, hence the tiny end value.
    gain.gain.exponentialRampToValueAtTime(0.0005, end);
    tone.connect(gain).connect(output);
    tone.start();
    tone.stop(end + 0.02);
  }
}

/** Two discs: a recorded hit with a synthesised ring, brighter the harder they meet. */
export function playDiscClack(impact: number, loudness: number) {
  const now = performance.now();
  if (now - lastClack < leastGap) return;
  lastClack = now;
  playFootballCue('puckCollide', 0.7 * loudness);
  const volume = getEffectiveSoundVolume() * 0.85 * clamp(loudness, 0, 1);
  const context = volume > audibleVolume ? getFootballAudioContext() : null;
  if (!context) return;
  wakeAudioContext(context);
  const output = new GainNode(context, { gain: volume });
  output.connect(context.destination);
  const pitch = 0.96 + Math.random() * 0.08;
  // Reaches 1 at 1.1 times the top shot speed; a hit at exactly that top speed gives about 0.91.
  const hardness = clamp(impact / (1.1 * footballMaxShotSpeed), 0, 1);
  playClick(context, output, pitch, hardness);
  ring(context, output, pitch, hardness);
  setTimeout(() => output.disconnect(), (longestDecay + 0.05) * 1000);
}
