import { createAudioContext, unlockAudioContext, unlockAudioContextAsync } from '#media/audioUnlock.ts';
import { startSpeakers } from './speaker.ts';

/** Separate from the game's context, so that leaving the voice chat can release the audio device. */
let context: AudioContext | null = null;

/** Null where the platform has none. */
export function getVoiceAudioContext(): AudioContext | null {
  if (context && context.state !== 'closed') return context;
  const Context = globalThis.window?.AudioContext;
  try {
    context = Context ? createAudioContext(Context) : null;
  } catch {
    context = null;
  }
  return context;
}

/** Call it in a user gesture: the browser then allows voice playback. */
export function prepareVoiceAudio(): AudioContext | null {
  startSpeakers();
  const prepared = getVoiceAudioContext();
  if (prepared) unlockAudioContext(prepared);
  return prepared;
}

export async function prepareVoiceAudioAsync(): Promise<AudioContext | null> {
  const prepared = prepareVoiceAudio();
  if (prepared) await unlockAudioContextAsync(prepared);
  startSpeakers();
  return prepared;
}

export function closeVoiceAudioContext() {
  context?.close().catch(() => {});
  context = null;
}
