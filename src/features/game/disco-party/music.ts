import {
  ensureGameAudioContext,
  getGameAudioPlaybackUrl,
  preloadGameAudioUrls,
  unlockGameAudioPlayback,
} from '#core/audio/gameAudio.ts';
import { getEffectiveMusicVolume, subscribeVolumeDucking } from '#core/audio/volume.ts';
import { unlockAudioContext } from '#media/audioUnlock.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { audibleVolume, createInlineAudio } from '#media/soundPlayback.ts';
import { BeatDetector, type DiscoMusicLevels } from './beatLevels.ts';

export const discoMusicUrl = gameMediaUrl(
  'src/features/game/disco-party/download/audio/music-background.mp3',
);
const musicGain = 0.35;
const fftSize = 512;

/** The way of the music to the speakers. */
interface MusicGraph {
  context: AudioContext;
  analyser: AnalyserNode;
  gain: GainNode;
  source: MediaElementAudioSourceNode;
}

let element: HTMLAudioElement | null = null;
let graph: MusicGraph | null = null;
let detector = new BeatDetector();
let isRequested = false;
let isHidden = globalThis.document?.hidden ?? false;

const bins = new Uint8Array(fftSize / 2);
const samples = new Uint8Array(fftSize);

const wantedVolume = () => getEffectiveMusicVolume() * musicGain;
const mayPlay = () => isRequested && !isHidden && wantedVolume() > audibleVolume;

export const preloadDiscoPartyMusic = (onProgress?: (percent: number) => void) =>
  preloadGameAudioUrls([discoMusicUrl], onProgress);

function createElement(): HTMLAudioElement | null {
  const source = getGameAudioPlaybackUrl(discoMusicUrl);
  // The file is still being loaded.
  if (!source.startsWith('data:')) return null;
  const created = createInlineAudio('');
  created.crossOrigin = 'anonymous';
  created.src = source;
  created.loop = true;
  return created;
}

export function createDiscoAnalyser(context: BaseAudioContext): AnalyserNode {
  const analyser = context.createAnalyser();
  analyser.fftSize = fftSize;
  analyser.smoothingTimeConstant = 0.18;
  return analyser;
}

/** Without an `AudioContext` the element plays by itself, and there are no levels. */
function wireGraph() {
  if (graph?.context.state === 'closed') {
    // A media element belongs to its first context for ever.
    element?.pause();
    element = null;
    graph = null;
  }
  element ??= createElement();
  const context = ensureGameAudioContext();
  if (!element || !context || graph) return;
  const analyser = createDiscoAnalyser(context);
  const gain = context.createGain();
  gain.gain.value = wantedVolume();
  const source = context.createMediaElementSource(element);
  source.connect(analyser).connect(gain).connect(context.destination);
  graph = { context, analyser, gain, source };
}

function silence() {
  if (graph) graph.gain.gain.value = 0;
  element?.pause();
}

function rewind() {
  if (element) element.currentTime = 0;
}

async function play() {
  if (graph) {
    graph.gain.gain.value = wantedVolume();
    // Before the first touch the browser keeps this waiting.
    if (graph.context.state !== 'running') await graph.context.resume().catch(() => {});
  }
  if (mayPlay() && element?.paused) await element.play().catch(() => {});
}

export function startDiscoMusic() {
  isRequested = true;
  wireGraph();
  if (mayPlay()) return void play();
  silence();
  rewind();
}

/** Follows a change of the volume or of the page's visibility; the music goes on where it stopped. */
export function refreshDiscoMusic() {
  if (!isRequested) return;
  wireGraph();
  if (mayPlay()) void play();
  else silence();
}

/** `release` also frees the music's part of the audio graph. */
export function stopDiscoMusic(release: boolean) {
  isRequested = false;
  silence();
  rewind();
  if (!release) return;
  graph?.source.disconnect();
  graph?.analyser.disconnect();
  graph?.gain.disconnect();
  graph = null;
  element = null;
  detector = new BeatDetector();
}

/** Call it in a user gesture. */
export function unlockDiscoPartyAudio() {
  const context = ensureGameAudioContext();
  if (context) unlockAudioContext(context);
  void unlockGameAudioPlayback(discoMusicUrl);
  refreshDiscoMusic();
}

export function readBeat(analyser: AnalyserNode, detector: BeatDetector): DiscoMusicLevels {
  analyser.getByteFrequencyData(bins);
  analyser.getByteTimeDomainData(samples);
  return detector.read(bins, samples);
}

/** Reads the music's levels of this moment; every call lets the last beat fade a little. */
export function readDiscoMusicLevels(): DiscoMusicLevels {
  if (!graph || !isRequested || !element || element.paused) return detector.rest();
  return readBeat(graph.analyser, detector);
}

/** Seconds since the music's beginning; null while it is silent. */
export const readDiscoMusicTime = (): number | null =>
  isRequested && element && !element.paused ? element.currentTime : null;

function setHidden(hidden: boolean) {
  isHidden = hidden;
  if (hidden) silence();
  else refreshDiscoMusic();
}

/** Never removed: they are needed as long as the page lives. */
if (globalThis.document) {
  document.addEventListener('visibilitychange', () => setHidden(document.hidden));
  window.addEventListener('pagehide', () => setHidden(true));
  window.addEventListener('pageshow', () => setHidden(document.hidden));
}
subscribeVolumeDucking(refreshDiscoMusic);
