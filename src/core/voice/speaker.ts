import { configureInlineAudio } from '#media/soundPlayback.ts';
import { voiceLevel } from './voiceLevel.ts';

/** How long the last words of somebody who has muted himself may be on their way. */
const lastWordsMs = 1000;

/** Plays the remote track of a peer connection. */
interface Speaker {
  play: (stream: MediaStream, track: MediaStreamTrack) => void;
  /** Whoever is marked as muted is silent, whatever his page sends. At first he is. */
  setMuted: (isMuted: boolean) => void;
  /** True while sound arrives and is played. */
  isPlaying: () => boolean;
  close: () => void;
}

const elements = new Set<HTMLAudioElement>();
let level = 1;

function applyLevel(element: HTMLAudioElement) {
  element.volume = level;
  element.muted = level === 0;
}

export function setVoiceElementVolume(volume: number) {
  level = voiceLevel(volume);
  for (const element of elements) applyLevel(element);
}

/** Starts blocked playback; call it in a user gesture. */
export function startSpeakers() {
  for (const element of elements) {
    applyLevel(element);
    element.play().catch(() => {});
  }
}

export function createSpeaker(onChange: () => void): Speaker {
  const closing = new AbortController();
  const { signal } = closing;
  let element: HTMLAudioElement | null = null;
  let track: MediaStreamTrack | null = null;
  let isRunning = false;
  let isSilent = true;
  let silencing: ReturnType<typeof setTimeout> | undefined;

  /** Of the track, not the element: browsers may pause an element that gets its sound back without a gesture. */
  function setSilent(silent: boolean) {
    isSilent = silent;
    if (track) track.enabled = !silent;
  }

  function createElement(): HTMLAudioElement {
    const created = document.createElement('audio');
    configureInlineAudio(created);
    created.autoplay = true;
    created.hidden = true;
    const follow = (event: string, running: boolean) =>
      created.addEventListener(
        event,
        () => {
          isRunning = running;
          onChange();
        },
        { signal },
      );
    follow('playing', true);
    for (const event of ['pause', 'waiting', 'ended', 'error', 'emptied']) follow(event, false);
    document.body.append(created);
    elements.add(created);
    return created;
  }

  return {
    play(stream, nextTrack) {
      element ??= createElement();
      const speaking = element;
      const start = () => void speaking.play().catch(() => {});
      applyLevel(speaking);
      track = nextTrack;
      setSilent(isSilent);
      track.addEventListener('unmute', start, { signal });
      for (const event of ['unmute', 'mute', 'ended']) track.addEventListener(event, onChange, { signal });
      speaking.srcObject = stream;
      start();
    },
    setMuted(isMuted) {
      clearTimeout(silencing);
      if (isMuted) silencing = setTimeout(setSilent, lastWordsMs, true);
      else setSilent(false);
    },
    isPlaying: () =>
      isRunning && element?.paused === false && track?.readyState === 'live' && track.muted === false,
    close() {
      closing.abort();
      clearTimeout(silencing);
      if (!element) return;
      element.pause();
      element.srcObject = null;
      element.remove();
      elements.delete(element);
    },
  };
}
