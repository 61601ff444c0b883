/** How loud the music is now, each from 0 to 1. */
export interface DiscoMusicLevels {
  energy: number;
  bass: number;
  /** Jumps up at a beat and fades until the next one. */
  hit: number;
}

const bassBins = 10;
const broadBins = 48;

const clamp01 = (value: number) => Math.min(1, Math.max(0, value));

function loudnessOf(bins: Uint8Array, count: number): number {
  let sum = 0;
  for (let bin = 0; bin < count; bin += 1) sum += bins[bin] ?? 0;
  return sum / (count * 255);
}

/** Finds beats by comparing the music's energy with its recent past. */
export class BeatDetector {
  #average = 0.08;
  #previous = 0;
  #hit = 0;

  /** `bins` are the analyser's frequencies and `samples` its latest wave, both as bytes. */
  read(bins: Uint8Array, samples: Uint8Array): DiscoMusicLevels {
    let squares = 0;
    for (const sample of samples) squares += ((sample - 128) / 128) ** 2;
    const rms = Math.sqrt(squares / samples.length);
    const energy = clamp01(0.65 * loudnessOf(bins, broadBins) + 2.4 * rms);

    this.#average = 0.92 * this.#average + 0.08 * energy;
    const rise = Math.max(0, energy - this.#previous);
    this.#previous = energy;
    const onset = clamp01(3.8 * Math.max(0, energy - 1.05 * this.#average) + 6.5 * rise);
    this.#hit = onset > this.#hit ? Math.min(1, 0.25 * this.#hit + 0.95 * onset) : this.#hit * 0.72;
    return { energy, bass: clamp01(loudnessOf(bins, bassBins) * 1.25), hit: clamp01(this.#hit) };
  }

  /** The levels while no music plays. */
  rest(): DiscoMusicLevels {
    this.#hit *= 0.85;
    return { energy: 0, bass: 0, hit: 0 };
  }
}
