/*
 * Writes a small WAV file byte by byte in memory and returns it as a data URL, so that no download
 * is needed.
 */
import { bytesToDataUrl } from './soundSource.ts';

const sampleRate = 8000;
const samples = sampleRate / 4;

/** A quarter of a second of silence: 16 bits, one channel. */
export function silentWavUrl(): string {
  // 44 header bytes and 2000 samples of two bytes make 4044; the array starts zeroed, which
  // already is silence.
  const bytes = new Uint8Array(44 + samples * 2);
  const view = new DataView(bytes.buffer);
  const writeText = (offset: number, text: string) => bytes.set(new TextEncoder().encode(text), offset);
  writeText(0, 'RIFF');
  view.setUint32(4, bytes.length - 8, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, sampleRate, true);
  view.setUint32(28, sampleRate * 2, true);
  view.setUint16(32, 2, true);
  view.setUint16(34, 16, true);
  writeText(36, 'data');
  view.setUint32(40, samples * 2, true);
  return bytesToDataUrl(bytes, 'audio/wav');
}
