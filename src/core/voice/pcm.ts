/** Converts between the audio graph's float samples and 16-bit samples for the socket. */

export function resampleLinear(samples: Float32Array, fromRate: number, toRate: number): Float32Array {
  // Returns the given array itself, not a copy.
  if (fromRate === toRate || samples.length === 0) return samples;
  const ratio = fromRate / toRate;
  // A single sample from 48,000 to 16,000 Hz would otherwise round to none.
  const output = new Float32Array(Math.max(1, Math.round(samples.length / ratio)));
  const last = samples.length - 1;
  for (let index = 0; index < output.length; index += 1) {
    // From 16,000 to 48,000 Hz, output 4 lies at 1.33, a third of the way from sample 1 to sample
    // 2.
    const position = index * ratio;
    const left = Math.min(last, Math.floor(position));
    const from = samples[left]!;
    const to = samples[Math.min(last, left + 1)]!;
    output[index] = from + (to - from) * (position - left);
  }
  return output;
}

export function floatToPcm16(samples: Float32Array): ArrayBuffer {
  const output = new Int16Array(samples.length);
  for (const [index, sample] of samples.entries()) {
    const clamped = Math.max(-1, Math.min(1, sample));
    // The 16-bit range is uneven: -1 becomes -32768, but 1 becomes 32767.
    output[index] = clamped * (clamped < 0 ? 32768 : 32767);
  }
  return output.buffer;
}

/**
 * An odd last byte is left out; without the explicit length, `Int16Array` would throw.
 */
export const pcm16ToFloat = (bytes: ArrayBuffer): Float32Array =>
  Float32Array.from(new Int16Array(bytes, 0, bytes.byteLength >> 1), (sample) => sample / 32768);
