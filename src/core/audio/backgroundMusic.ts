import { settingsStore } from '../settings/store.ts';
import {
  ensureGameAudioContext,
  getGameAudioBuffer,
  loadGameAudio,
  preloadGameAudioUrls,
  unlockGameAudioPlayback,
} from './gameAudio.ts';
import {
  BACKGROUND_MUSIC_URL,
  getMusicLevel,
  isMusicPlaying,
  releaseMusic,
  setMusicLevel,
  startMusic,
  stopMusic,
} from './musicOutput.ts';
import { getEffectiveMusicVolume, subscribeVolumeDucking } from './volume.ts';

const fadeInMs = 900;
const fadeOutMs = 700;
const quickFadeMs = 180;
/** Volume difference that nobody hears; also the lowest audible volume. */
const faintLevel = 0.001;

let isEnabled = false;
/** False while the start waits for the decoded music. */
let isPrepared = false;
let isSuppressed = false;
let isHidden = globalThis.document?.hidden ?? false;
let holds = 0;
/** Incremented by each fade; an older fade stops when it sees a new number. */
let fadeNumber = 0;

/** Background music is much quieter than other sounds. */
const wantedLevel = () => getEffectiveMusicVolume() * 0.1;

const isAudible = () => wantedLevel() > faintLevel;

const isWanted = () => isEnabled && !isSuppressed && !isHidden && holds === 0 && isAudible();

/** Before the first user gesture most browsers block playback and log a warning at each attempt. */
const isAllowed = () =>
  navigator.userActivation?.hasBeenActive !== false || ensureGameAudioContext()?.state === 'running';

const mayPlay = () => isPrepared && isWanted() && isAllowed();

function fadeTo(target: number, lengthMs: number, onEnd: () => void = () => {}) {
  fadeNumber += 1;
  const number = fadeNumber;
  const from = getMusicLevel();
  const finish = () => {
    setMusicLevel(target);
    onEnd();
  };
  if (lengthMs <= 0 || Math.abs(target - from) < faintLevel) return finish();
  const startedAt = performance.now();
  const step = () => {
    if (number !== fadeNumber) return;
    const part = Math.min(1, Math.max(0, (performance.now() - startedAt) / lengthMs));
    if (part === 1) return finish();
    setMusicLevel(from + (target - from) * part * part * (3 - 2 * part));
    requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}

function stopAtOnce() {
  fadeNumber += 1;
  setMusicLevel(0);
  stopMusic();
}

/** Starts, fades or stops the music after any change of state. */
function updateMusic(isQuick = false) {
  if (mayPlay()) {
    startMusic();
    fadeTo(wantedLevel(), isQuick ? quickFadeMs : fadeInMs);
  } else if (!isMusicPlaying() || getMusicLevel() <= faintLevel) {
    stopAtOnce();
  } else {
    fadeTo(0, isQuick ? quickFadeMs : fadeOutMs, () => {
      if (!mayPlay()) stopMusic();
    });
  }
}

function followVolume() {
  if (!isEnabled) return;
  const isHeard = isMusicPlaying() && getMusicLevel() > faintLevel;
  updateMusic(isHeard && mayPlay());
}

/** Decoding the music costs a phone seconds and much memory, so it is left out as long as nobody would hear it. */
const musicToLoad = () => (isAudible() ? BACKGROUND_MUSIC_URL : '');

export const preloadBackgroundMusic = () => preloadGameAudioUrls([musicToLoad()]);

/** Call it in a user gesture. */
export const unlockBackgroundMusic = () => unlockGameAudioPlayback(musicToLoad());

/** Waits for the decoded music if it is wanted now. */
export async function enableBackgroundMusic(): Promise<void> {
  isEnabled = true;
  if (ensureGameAudioContext() && isWanted() && !getGameAudioBuffer(BACKGROUND_MUSIC_URL)) {
    await loadGameAudio(BACKGROUND_MUSIC_URL);
  }
  isPrepared = true;
  updateMusic();
}

/** `isLast` stops it at once and releases it, as when the app closes. */
export function disableBackgroundMusic(isLast = false) {
  isEnabled = false;
  if (!isLast) return updateMusic();
  stopAtOnce();
  releaseMusic();
}

export function setBackgroundMusicSuppressed(suppressed: boolean) {
  if (suppressed === isSuppressed) return;
  isSuppressed = suppressed;
  updateMusic();
}

/** Pauses the music while another player is active. Every call with true needs one with false. */
export function holdBackgroundMusic(on: boolean) {
  const wasHeld = holds > 0;
  holds = Math.max(0, holds + (on ? 1 : -1));
  if (holds > 0 !== wasHeld) updateMusic();
}

function setHidden(hidden: boolean) {
  isHidden = hidden;
  if (hidden) stopAtOnce();
  else updateMusic();
}

/** Never removed: they are needed as long as the page lives. */
if (globalThis.document) {
  document.addEventListener('visibilitychange', () => setHidden(document.hidden));
  window.addEventListener('pagehide', () => setHidden(true));
  window.addEventListener('pageshow', () => setHidden(document.hidden));
}
subscribeVolumeDucking(followVolume);
settingsStore.subscribe((settings, before) => {
  if (settings.musicVolume !== before.musicVolume) followVolume();
});
