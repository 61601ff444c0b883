import { VOICE_FRAME_SAMPLES, VOICE_SAMPLE_RATE } from '#rules/records/voice.ts';
import collectorUrl from './frameCollector.worklet.ts?worker&url';
import { floatToPcm16, resampleLinear } from './pcm.ts';

export interface FrameCapture {
  stop: () => void;
}

/** Low-pass filter before the sample rate is reduced, which would otherwise cause aliasing. */
const highestHertz = 7000;

const collectors = new WeakMap<AudioContext, Promise<void>>();

export const canCaptureFrames = (context: AudioContext | null): context is AudioContext =>
  context?.audioWorklet !== undefined;

/** Loads the worklet early, so that the first words are not lost. */
export function loadFrameCapture(context: AudioContext): Promise<void> {
  const loading = collectors.get(context) ?? context.audioWorklet.addModule(collectorUrl);
  collectors.set(context, loading);
  return loading;
}

/** Passes the microphone's sound to `onFrame` as 16-bit PCM frames while `isGateOpen` returns true. */
export function startPcmCapture(
  context: AudioContext,
  stream: MediaStream,
  onFrame: (frame: ArrayBuffer, seq: number) => void,
  isGateOpen: () => boolean = () => true,
): FrameCapture {
  let stopCollector: (() => void) | null = null;
  let isStopped = false;
  let seq = 0;

  const takeSamples = ({ data }: MessageEvent<Float32Array>) => {
    if (isStopped || !isGateOpen()) return;
    const samples = resampleLinear(data, context.sampleRate, VOICE_SAMPLE_RATE);
    onFrame(floatToPcm16(samples.subarray(0, VOICE_FRAME_SAMPLES)), seq);
    seq += 1;
  };

  loadFrameCapture(context).then(
    () => {
      if (isStopped) return;
      const source = context.createMediaStreamSource(stream);
      const filter = new BiquadFilterNode(context, { type: 'lowpass', frequency: highestHertz });
      const collector = new AudioWorkletNode(context, 'frame-collector', {
        channelCount: 1,
        channelCountMode: 'explicit',
      });
      collector.port.onmessage = takeSamples;
      // The node outputs silence, but browsers only run nodes that are connected to the destination.
      source.connect(filter).connect(collector).connect(context.destination);
      stopCollector = () => {
        collector.port.postMessage('stop');
        collector.port.onmessage = null;
        for (const node of [source, filter, collector]) node.disconnect();
      };
    },
    (error) => {
      collectors.delete(context);
      if (!isStopped) console.warn('voice frame capture failed', error);
    },
  );

  return {
    stop() {
      isStopped = true;
      stopCollector?.();
      stopCollector = null;
    },
  };
}
