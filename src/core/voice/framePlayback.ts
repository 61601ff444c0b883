/*
 * Schedules PCM frames on the audio clock so that each one starts where the talker's previous one
 * ends. A frame is resampled to the context's rate, placed in its talker's queue and connected to
 * a gain node that the talkers share and that carries the volume. The queues and the gain node
 * belong to one `AudioContext` and are made anew when another is passed.
 */
import type { UserId } from '#rules/records/ids.ts';
import { VOICE_SAMPLE_RATE } from '#rules/records/voice.ts';
import { pcm16ToFloat, resampleLinear } from './pcm.ts';
import { voiceLevel } from './voiceLevel.ts';

/** Buffer at the start of a talker's queue, so that late frames still arrive in time. */
const VOICE_PLAYBACK_LEAD_SECONDS = 0.25;
/** After a longer pause the queue starts anew. */
const longestGapSeconds = 0.4;
/** Frames are dropped when more than this is buffered; otherwise the delay would keep growing. */
const longestLeadSeconds = 0.6;

interface FrameQueue {
  context: AudioContext;
  /**
   * Start of the next frame in seconds on the context's clock.
   */
  nextPlayTime: number;
  lastFrameTime: number;
  isPriming: boolean;
  sources: Set<AudioBufferSourceNode>;
}

/** By the talker's UUID. */
const queues = new Map<UserId, FrameQueue>();
let output: GainNode | null = null;
let level = 1;

function outputOf(context: AudioContext): GainNode {
  if (output?.context === context) return output;
  output?.disconnect();
  output = new GainNode(context, { gain: level });
  output.connect(context.destination);
  return output;
}

/**
 * Works before anything has played: the level is kept for the gain node made later.
 */
export function setFrameVolume(volume: number) {
  level = voiceLevel(volume);
  if (output) output.gain.value = level;
}

/**
 * A queue from another context is replaced, because its times refer to another clock.
 */
function queueOf(talker: UserId, context: AudioContext): FrameQueue {
  const known = queues.get(talker);
  if (known?.context === context) return known;
  const now = context.currentTime;
  const queue: FrameQueue = {
    context,
    nextPlayTime: now,
    lastFrameTime: now,
    isPriming: true,
    sources: new Set(),
  };
  queues.set(talker, queue);
  return queue;
}

export function playPcmFrame(context: AudioContext, talker: UserId, bytes: ArrayBuffer) {
  const samples = resampleLinear(pcm16ToFloat(bytes), VOICE_SAMPLE_RATE, context.sampleRate);
  if (samples.length === 0) return;
  const now = context.currentTime;
  const queue = queueOf(talker, context);
  // Measures the time between arrivals, so a frame that is dropped below still counts as a sign of
  // life.
  if (!queue.isPriming && now - queue.lastFrameTime > longestGapSeconds) {
    queue.isPriming = true;
    queue.nextPlayTime = now;
  }
  queue.lastFrameTime = now;
  if (queue.isPriming) {
    queue.nextPlayTime = Math.max(now + VOICE_PLAYBACK_LEAD_SECONDS, queue.nextPlayTime);
    queue.isPriming = false;
  } else if (queue.nextPlayTime < now) {
    // The queue ran dry without a long pause: a frame arriving at 0 plays from 0.25 to 0.31, so
    // one arriving at 0.35 is set to 0.6.
    queue.nextPlayTime = now + VOICE_PLAYBACK_LEAD_SECONDS;
  }
  // Of nine frames of 60 ms arriving together, six start at 0.25 to 0.55; the seventh would start
  // at 0.61.
  if (queue.nextPlayTime > now + longestLeadSeconds) return;

  const buffer = context.createBuffer(1, samples.length, context.sampleRate);
  buffer.getChannelData(0).set(samples);
  const source = new AudioBufferSourceNode(context, { buffer });
  source.connect(outputOf(context));
  source.onended = () => {
    source.disconnect();
    queue.sources.delete(source);
  };
  queue.sources.add(source);
  source.start(queue.nextPlayTime);
  queue.nextPlayTime += buffer.duration;
}

/** Stops one talker, or all without an argument. */
export function stopPcmPlayback(talker?: UserId) {
  for (const [name, { sources }] of [...queues]) {
    if (talker !== undefined && name !== talker) continue;
    queues.delete(name);
    for (const source of sources) source.stop();
  }
  if (talker !== undefined) return;
  output?.disconnect();
  output = null;
}
