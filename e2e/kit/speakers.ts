/**
 * Measures the sound of a page with analyser nodes that listen in without changing what is heard.
 * Web Audio is tapped where nodes connect to a context's destination, and the streams of audio
 * elements are tapped through a separate context. window.readLoudness evaluates the latest samples
 * of both whenever a test asks.
 */
declare global {
  interface Window {
    readLoudness: () => {
      /** Current volume of the page's sounds, 0 to 1. */
      sounds: number;
      /** Current volume of the peer connections. */
      voices: number;
      /** Longest silence within the last moment, in milliseconds. */
      gapMs: number;
    };
  }
}

/** Runs in the page before any of its scripts and measures everything that is played. */
export function listenToSpeakers() {
  // Keyed by AudioContext for sounds and by MediaStream for voices, which is how readLoudness
  // tells them apart.
  const analysers = new Map<object, AnalyserNode>();
  const listenTo = (source: object, node: AudioNode) => {
    const analyser = analysers.get(source) ?? node.context.createAnalyser();
    // The largest size allowed; at 48,000 samples a second it covers about 683 ms.
    analyser.fftSize = 32768;
    analysers.set(source, analyser);
    return analyser;
  };
  const { connect } = AudioNode.prototype;
  AudioNode.prototype.connect = new Proxy(connect, {
    apply(target, node: AudioNode, parameters) {
      if (parameters[0] === node.context.destination) {
        // All nodes that reach the same destination feed one analyser, which sums them as the
        // speaker does.
        Reflect.apply(target, node, [listenTo(node.context, node)]);
      }
      return Reflect.apply(target, node, parameters);
    },
  });

  let ear: AudioContext | null = null;
  const hearStream = ({ srcObject: stream }: HTMLAudioElement) => {
    if (!(stream instanceof MediaStream) || analysers.has(stream)) return;
    ear ??= new AudioContext();
    const source = ear.createMediaStreamSource(stream);
    source.connect(listenTo(stream, source));
  };
  const samplesOf = (source: object | null) => {
    const analyser = source && analysers.get(source);
    // A source without an analyser gives a single zero, hence loudness 0.
    const samples = new Float32Array(analyser ? analyser.fftSize : 1);
    if (analyser && analyser.context.state !== 'closed') analyser.getFloatTimeDomainData(samples);
    return samples;
  };
  const loudnessOf = (source: object | null) => {
    const samples = samplesOf(source);
    // Root mean square: samples of 0.5 and -0.5 give 0.5.
    return Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length);
  };
  const gapOf = (context: AudioContext) => {
    let longest = 0;
    let length = 0;
    for (const sample of samplesOf(context)) {
      // Only exact zeros count as silence; 480 in a row at 48,000 Hz are 10 ms.
      length = sample === 0 ? length + 1 : 0;
      longest = Math.max(longest, length);
    }
    return (longest / context.sampleRate) * 1000;
  };
  window.readLoudness = () => {
    const elements = [...document.querySelectorAll('audio')];
    // A stream is tapped by the first reading that finds it, so that reading has hardly anything
    // to measure yet.
    elements.forEach(hearStream);
    const voices = elements.map((element) =>
      element.muted || element.paused ? 0 : element.volume * loudnessOf(element.srcObject),
    );
    const contexts = [...analysers.keys()].filter((source) => source instanceof AudioContext);
    return {
      sounds: Math.max(0, ...contexts.map(loudnessOf)),
      voices: Math.max(0, ...voices),
      gapMs: Math.max(0, ...contexts.map(gapOf)),
    };
  };
}
