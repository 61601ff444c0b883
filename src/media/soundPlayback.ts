import { isIos } from './platform.ts';

export interface SoundHandle {
  /** Null when the sound plays through an `AudioContext`. */
  element: HTMLAudioElement | null;
  onEnded: (callback: () => void) => void;
  stop: () => void;
  /** Seconds from the sound's start. */
  position: () => number;
  /** 0 to 1. */
  setVolume: (volume: number) => void;
}

/** Sounds below this volume are not started. */
export const audibleVolume = 0.001;

/** A sound that has not begun by then is dropped: all that a suspended context holds would begin when it goes on. */
export const latestStartMs = 1000;

/** Phones suspend the context when the page is inactive or another app plays sound. */
export function wakeAudioContext(context: BaseAudioContext & { resume: () => Promise<void> }) {
  if (context.state === 'suspended' || context.state === 'interrupted') context.resume().catch(() => {});
}

export function playSoundBuffer(
  context: AudioContext,
  buffer: AudioBuffer,
  volume: number,
  loop = false,
  from = 0,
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
  source.start(0, from);
  const startedAt = context.currentTime - from;
  const stop = () => {
    source.stop();
    disconnect();
  };
  if (!loop && context.state !== 'running') {
    setTimeout(() => {
      if (context.state === 'running') return;
      stop();
      // A suspended context reports no end.
      source.dispatchEvent(new Event('ended'));
    }, latestStartMs);
  }
  return {
    element: null,
    position: () => (context.currentTime - startedAt) % buffer.duration,
    onEnded: (callback) => source.addEventListener('ended', callback, { once: true }),
    stop,
    setVolume: (next) => {
      gain.gain.value = next;
    },
  };
}

/** Prevents iOS from opening its own player. */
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

/** The element stays paused where the browser wants a touch first, and on iPhones, which ignore its volume. */
export function playSoundElement(source: string, volume: number, loop = false, from = 0) {
  const element = createInlineAudio(source);
  element.loop = loop;
  element.volume = Math.min(1, Math.max(0, volume));
  if (from > 0) element.currentTime = from;
  if (source && !isIos()) element.play().catch(() => {});
  return {
    element,
    position: () => element.currentTime,
    onEnded: (callback: () => void) => element.addEventListener('ended', callback, { once: true }),
    stop: () => {
      element.pause();
      element.currentTime = 0;
    },
    setVolume: (next: number) => {
      element.volume = Math.min(1, Math.max(0, next));
    },
  };
}

/** One handle for a sound that another takes over from: volume and listeners go on with the new one. */
export function createReplaceableSound(first: SoundHandle, firstVolume: number) {
  const listeners: (() => void)[] = [];
  let sound = first;
  let volume = firstVolume;
  let isStopped = false;
  const handle: SoundHandle = {
    get element() {
      return sound.element;
    },
    position: () => sound.position(),
    onEnded(listener) {
      listeners.push(listener);
      sound.onEnded(listener);
    },
    stop() {
      isStopped = true;
      sound.stop();
    },
    setVolume(next) {
      volume = next;
      sound.setVolume(next);
    },
  };
  return {
    handle,
    isStopped: () => isStopped,
    replace(play: (volume: number) => SoundHandle) {
      const before = sound;
      sound = play(volume);
      for (const listener of listeners) sound.onEnded(listener);
      before.stop();
    },
  };
}

/** Browsers enable a context only after it has played something in a user gesture. */
export function warmUpAudio(context: AudioContext, buffer: AudioBuffer | undefined) {
  if (!buffer) return;
  const { stop } = playSoundBuffer(context, buffer, 0.0001);
  setTimeout(stop, 50);
}

/** Decodes a copy, because decoding detaches its input. Undefined for a sound that cannot be decoded. */
export const decodeSound = (context: BaseAudioContext, bytes: Uint8Array<ArrayBuffer>) =>
  context.decodeAudioData(bytes.slice().buffer).catch(() => undefined);
