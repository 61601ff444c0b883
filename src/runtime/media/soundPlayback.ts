export interface SoundHandle {
  /** null when the sound plays through the audio graph. */
  element: HTMLAudioElement | null;
  onEnded: (callback: () => void) => void;
  stop: () => void;
  /** From 0 to 1. */
  setVolume: (volume: number) => void;
}

/** Quieter sounds are not worth starting. */
export const audibleVolume = 0.001;

/** Phones suspend a context when the page rests or another app speaks. */
export function wakeAudioContext(context: BaseAudioContext & { resume: () => Promise<void> }) {
  if (context.state === 'suspended' || context.state === 'interrupted') context.resume().catch(() => {});
}

export function playSoundBuffer(
  context: AudioContext,
  buffer: AudioBuffer,
  volume: number,
  loop = false,
): SoundHandle {
  wakeAudioContext(context);
  const source = context.createBufferSource();
  const gain = context.createGain();
  source.buffer = buffer;
  source.loop = loop;
  gain.gain.value = volume;
  source.connect(gain).connect(context.destination);
  const disconnect = () => {
    source.disconnect();
    gain.disconnect();
  };
  source.addEventListener('ended', disconnect, { once: true });
  source.start();
  return {
    element: null,
    onEnded: (callback) => source.addEventListener('ended', callback, { once: true }),
    stop: () => {
      source.stop();
      disconnect();
    },
    setVolume: (next) => {
      gain.gain.value = next;
    },
  };
}

/** Plays inside the page: Apple's browser would otherwise open its own player. */
export function configureInlineAudio(element: HTMLMediaElement) {
  element.setAttribute('playsinline', 'true');
  element.setAttribute('webkit-playsinline', 'true');
  element.preload = 'auto';
}

export function createInlineAudio(source: string): HTMLAudioElement {
  const element = document.createElement('audio');
  configureInlineAudio(element);
  if (source) element.src = source;
  return element;
}

export function playSoundElement(source: string, volume: number, loop = false): SoundHandle {
  const element = createInlineAudio(source);
  element.loop = loop;
  element.volume = Math.min(1, Math.max(0, volume));
  element.play().catch(() => {});
  return {
    element,
    onEnded: (callback) => element.addEventListener('ended', callback, { once: true }),
    stop: () => {
      element.pause();
      element.currentTime = 0;
    },
    setVolume: (next) => {
      element.volume = Math.min(1, Math.max(0, next));
    },
  };
}

/** Browsers let a context sound only after it has played something in a gesture. */
export function warmUpAudio(context: AudioContext, buffer: AudioBuffer | undefined) {
  if (!buffer) return;
  const { stop } = playSoundBuffer(context, buffer, 0.0001);
  setTimeout(stop, 50);
}

/** A buffer of its own, because decoding takes its input away. A sound that cannot be decoded gives undefined. */
export const decodeSound = (context: BaseAudioContext, bytes: Uint8Array<ArrayBuffer>) =>
  context.decodeAudioData(bytes.slice().buffer).catch(() => undefined);
