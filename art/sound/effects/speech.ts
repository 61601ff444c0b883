/** A voice without words, as microphone input for tests. */
import { filter } from '../synth/filter.ts';
import { layers, level, resample, sampleRate, silence, type Wave } from '../synth/wave.ts';
import { talker } from './crowd.ts';

/** Five seconds at 48 kHz, the rate of voice chat; begins and ends in silence, since it is looped. */
export function speech(): Wave {
  const line = layers([silence(5)], [filter(talker(4.6, 'microphone'), 'hp', 90), 0.2]);
  return level(resample(line, sampleRate / 48000), 0.5);
}
