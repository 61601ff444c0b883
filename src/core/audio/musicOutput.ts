/*
 * Plays the looping background music and keeps its level. Decoded music plays from a buffer
 * source; until then a media element plays, and the buffer takes over at the element's position.
 * With an audio context both go through one gain node, without one the element's own volume is
 * used.
 */
import { mediaUrl } from '#media/mediaUrl.ts';
import { wakeAudioContext } from '#media/soundPlayback.ts';
import {
  cloneCachedGameAudio,
  ensureGameAudioContext,
  getGameAudioBuffer,
  loadGameAudio,
} from './gameAudio.ts';

export const BACKGROUND_MUSIC_URL = mediaUrl('src/assets/sound/app-theme.mp3');

let gain: GainNode | null = null;
/** Plays the decoded music, which loops without a gap. */
let source: AudioBufferSourceNode | null = null;
/** Plays at once, until the music is decoded or for good if that fails. */
let element: HTMLAudioElement | null = null;
let elementNode: MediaElementAudioSourceNode | null = null;
let level = 0;

export const getMusicLevel = () => level;

export function setMusicLevel(next: number) {
  // Kept even when nothing plays yet, so that a gain or element created later begins at this
  // level.
  level = next;
  if (gain) gain.gain.value = next;
  else if (element) element.volume = next;
}

export const isMusicPlaying = () => source !== null || (element !== null && !element.paused);

function ensureGain(context: AudioContext): GainNode {
  // Nodes work only within their own context, so a new context needs a new gain.
  if (gain?.context === context) return gain;
  gain = context.createGain();
  gain.gain.value = level;
  gain.connect(context.destination);
  return gain;
}

function playElement(context: AudioContext | null) {
  if (!element) {
    element = cloneCachedGameAudio(BACKGROUND_MUSIC_URL);
    element.crossOrigin = 'anonymous';
    element.loop = true;
    // The gain already applies the level; applying it here too would turn 0.025 into 0.000625.
    element.volume = context ? 1 : level;
    if (context) {
      // An element can be given such a node only once, so the two are created together.
      elementNode = context.createMediaElementSource(element);
      elementNode.connect(ensureGain(context));
    }
  }
  element.play().catch(() => {});
}

/** Returns false when the music is not decoded. */
function playDecoded(context: AudioContext, from = 0): boolean {
  const buffer = getGameAudioBuffer(BACKGROUND_MUSIC_URL);
  if (!buffer) return false;
  source = context.createBufferSource();
  source.buffer = buffer;
  source.loop = true;
  source.connect(ensureGain(context));
  source.start(0, from);
  // Paused only after the source has started, so that the change leaves no gap.
  element?.pause();
  return true;
}

export function startMusic() {
  if (isMusicPlaying()) return;
  const context = ensureGameAudioContext();
  if (context) wakeAudioContext(context);
  if (context && playDecoded(context)) return;
  playElement(context);
  loadGameAudio(BACKGROUND_MUSIC_URL).then(() => {
    // A paused element means that the music was stopped while loading, so it must not start again.
    if (context && element && !element.paused) playDecoded(context, element.currentTime);
  });
}

export function stopMusic() {
  source?.stop();
  source?.disconnect();
  // A stopped source cannot be started again; the next start creates a new one.
  source = null;
  element?.pause();
}

/** Stops the music for good and removes its nodes from the audio graph. */
export function releaseMusic() {
  stopMusic();
  if (element) element.currentTime = 0;
  elementNode?.disconnect();
  gain?.disconnect();
  element = null;
  elementNode = null;
  gain = null;
}
