/*
 * Plays voice notes and music messages through one audio element, created at the first playback,
 * and mirrors its condition in a store. The store's methods set what the user wants and act on the
 * element; the element's events then report what really happened. Focus is requested before
 * playback starts and released when it ends, which silences the background music and other chat
 * players meanwhile. When another player takes the focus, this one falls back to the idle state.
 */
import { createStore } from 'zustand/vanilla';
import { createInlineAudio } from '#media/soundPlayback.ts';
import { settingsStore } from '../settings/store.ts';
import { getBufferedPercent } from './bufferedPercent.ts';
import { createChatMediaFocus } from './chatMediaFocus.ts';

/** Height of the now-playing bar in pixels. */
export const CHAT_MEDIA_BAR_HEIGHT = 48;

export interface ChatMediaState {
  /** The message's media URL; null while nothing is loaded. */
  url: string | null;
  kind: 'voice' | 'music' | null;
  coverUrl: string | null;
  isPlaying: boolean;
  /** Playback was requested and has not begun. */
  isLoading: boolean;
  /** Seconds. */
  currentTime: number;
  /** Whole seconds: as the sender stated until the file's metadata are loaded. */
  duration: number;
  /**
   * From 0 to 100.
   */
  bufferPercent: number;
}

export interface ChatMediaRequest {
  url: string;
  kind: 'voice' | 'music';
  coverUrl?: string | null;
  duration: number;
  /**
   * Seconds. Without it a new URL begins at 0, and the URL already loaded goes on from where it
   * stands.
   */
  startTime?: number;
}

interface ChatMediaActions {
  play: (request: ChatMediaRequest) => void;
  pause: () => void;
  /** Stops playback and hides the now-playing bar. */
  dismiss: () => void;
  toggle: () => void;
  seek: (seconds: number) => void;
}

const idle: ChatMediaState = {
  url: null,
  kind: null,
  coverUrl: null,
  isPlaying: false,
  isLoading: false,
  currentTime: 0,
  duration: 0,
  bufferPercent: 0,
};

let element: HTMLAudioElement | null = null;
let sourceUrl: string | null = null;
/** Whether the user wants playback, whatever state the element is in. */
let isWanted = false;

/**
 * The other player already owns the claim when this runs, so the release inside `silence` only
 * ends this player's hold on the music.
 */
const focus = createChatMediaFocus(() => {
  silence();
  update(idle);
});

const update = (change: Partial<ChatMediaState>) => chatMediaPlayerStore.setState(change);

function silence() {
  // Cleared before pausing, because the pause event and a rejected `play()` arrive later and read
  // it to tell a wanted stop from an interruption.
  isWanted = false;
  focus.release();
  element?.pause();
}

function start(audio: HTMLAudioElement) {
  audio.play().then(
    () => update({ isPlaying: true, isLoading: false }),
    () => {
      // While playback is still wanted, the loading state and the focus stay, and the next canplay
      // event calls `start` again if the element is paused.
      if (isWanted) return;
      focus.release();
      update({ isPlaying: false, isLoading: false });
    },
  );
}

function listen(audio: HTMLAudioElement) {
  const on = (names: string, handle: () => void) => {
    for (const name of names.split(' ')) audio.addEventListener(name, handle);
  };
  on('timeupdate', () => update({ currentTime: audio.currentTime }));
  on('loadedmetadata durationchange', () => {
    // Before metadata the duration is NaN, and for a live stream it is infinite; the sender's
    // figure then stays.
    if (audio.duration > 0 && Number.isFinite(audio.duration)) {
      update({ duration: Math.round(audio.duration) });
    }
  });
  on('progress loadeddata canplay canplaythrough waiting stalled playing pause', () =>
    update({ bufferPercent: getBufferedPercent(audio) }),
  );
  on('canplay canplaythrough', () => {
    // Data can go on arriving after the user has paused; it must not start the sound again.
    if (!isWanted) return;
    if (audio.paused) start(audio);
    else update({ isLoading: false });
  });
  on('waiting stalled', () => {
    if (isWanted) update({ isLoading: true });
  });
  on('playing', () => {
    // A pause event in between may have released the focus. Asking for it twice does no harm, as
    // the music is held only once.
    focus.request();
    update({ isPlaying: true, isLoading: false });
  });
  on('pause', () => {
    focus.release();
    update(isWanted ? { isPlaying: false } : { isPlaying: false, isLoading: false });
  });
  on('ended', () => {
    silence();
    // The URL stays in the state, so `toggle` can play the message again from the beginning.
    audio.currentTime = 0;
    update({ isPlaying: false, isLoading: false, currentTime: 0 });
  });
  on('error', () => {
    silence();
    // Makes the next `play` of the same URL set the source again, which loads it anew.
    sourceUrl = null;
    update(idle);
  });
}

function ensureElement(): HTMLAudioElement {
  if (!element) {
    element = createInlineAudio('');
    element.preload = 'none';
    listen(element);
  }
  element.volume = settingsStore.getState().soundVolume / 100;
  return element;
}

function play({ url, kind, coverUrl = null, duration, startTime }: ChatMediaRequest) {
  const audio = ensureElement();
  // Setting `src` restarts loading, so it is done only for another URL.
  if (url !== sourceUrl) {
    audio.src = url;
    sourceUrl = url;
    audio.currentTime = startTime ?? 0;
  } else if (startTime !== undefined) {
    audio.currentTime = startTime;
  }
  isWanted = true;
  focus.request();
  update({
    url,
    kind,
    coverUrl,
    duration,
    currentTime: audio.currentTime,
    isLoading: true,
    isPlaying: false,
    bufferPercent: getBufferedPercent(audio),
  });
  audio.preload = 'auto';
  start(audio);
}

function pause() {
  silence();
  update({ isPlaying: false, isLoading: false });
}

function dismiss() {
  silence();
  if (element) element.currentTime = 0;
  sourceUrl = null;
  update(idle);
}

function toggle() {
  const { url, kind, coverUrl, duration, currentTime, isPlaying, isLoading } =
    chatMediaPlayerStore.getState();
  // Loading counts as playing, so a second press calls off a start that is still pending.
  if (isPlaying || isLoading) pause();
  else if (url && kind) play({ url, kind, coverUrl, duration, startTime: currentTime });
}

function seek(seconds: number) {
  const { url, duration } = chatMediaPlayerStore.getState();
  if (!element || !url || duration <= 0) return;
  // With a duration of 12, seeking to 99 gives 12 and seeking to -5 gives 0.
  const currentTime = Math.min(duration, Math.max(0, seconds));
  element.currentTime = currentTime;
  update({ currentTime });
  // After a pause by the user, seeking only moves the position; it resumes playback only where
  // that is wanted and the element stands still.
  if (!isWanted || !element.paused) return;
  update({ isLoading: true });
  focus.request();
  start(element);
}

/** The app's only player for voice notes and music messages. */
export const chatMediaPlayerStore = createStore<ChatMediaState & ChatMediaActions>()(() => ({
  ...idle,
  play,
  pause,
  dismiss,
  toggle,
  seek,
}));

settingsStore.subscribe(({ soundVolume }) => {
  if (element) element.volume = soundVolume / 100;
});
