/** A voice without words, for tests that need somebody to talk into a microphone. */
import { filter } from '../synth/filter.ts';
import { layers, level, resample, sampleRate, silence, type Wave } from '../synth/wave.ts';
import { talker } from './crowd.ts';

/** Five seconds at 48 kHz, the rate of live voice; begins and ends in silence, since it is played in a loop. */
export function speech(): Wave {
  const line = layers([silence(5)], [filter(talker(4.6, 'microphone'), 'hp', 90), 0.2]);
  return level(resample(line, sampleRate / 48000), 0.5);
}
