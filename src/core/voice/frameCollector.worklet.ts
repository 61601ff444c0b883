/** Global in the audio worklet's scope. */
declare const sampleRate: number;
declare class AudioWorkletProcessor {
  readonly port: MessagePort;
}
declare function registerProcessor(name: string, processor: typeof AudioWorkletProcessor): void;

/** Sends the page its input in blocks of 60 ms until the page sends "stop". */
class FrameCollector extends AudioWorkletProcessor {
  frame = new Float32Array(Math.round(sampleRate * 0.06));
  filled = 0;
  isStopped = false;

  constructor() {
    super();
    this.port.onmessage = () => {
      this.isStopped = true;
    };
  }

  process([input]: Float32Array[][]): boolean {
    for (const sample of input?.[0] ?? []) {
      this.frame[this.filled] = sample;
      this.filled += 1;
      if (this.filled < this.frame.length) continue;
      this.port.postMessage(this.frame);
      this.filled = 0;
    }
    return !this.isStopped;
  }
}

registerProcessor('frame-collector', FrameCollector);
