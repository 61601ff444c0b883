import { bytesToDataUrl } from './soundSource.ts';

const sampleRate = 8000;
/** Long, because it loops: a short clip would fire events all the time. */
const samples = sampleRate * 4;

/** Four seconds of silence: 8 bits, mono. */
export function silentWavUrl(): string {
  const bytes = new Uint8Array(44 + samples).fill(128, 44);
  const view = new DataView(bytes.buffer);
  const writeText = (offset: number, text: string) => bytes.set(new TextEncoder().encode(text), offset);
  writeText(0, 'RIFF');
  view.setUint32(4, bytes.length - 8, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, sampleRate, true);
  view.setUint32(28, sampleRate, true);
  view.setUint16(32, 1, true);
  view.setUint16(34, 8, true);
  writeText(36, 'data');
  view.setUint32(40, samples, true);
  return bytesToDataUrl(bytes, 'audio/wav');
}
