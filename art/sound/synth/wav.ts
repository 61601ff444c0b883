import { readFileSync, writeFileSync } from 'node:fs';
import { sampleRate, type Wave } from './wave.ts';

/** 16-bit PCM, one or more channels of equal length. */
export function writeWav(file: string, channels: Wave[], rate = sampleRate): void {
  const count = channels.length,
    length = channels[0]!.length;
  const data = Buffer.alloc(44 + length * count * 2);
  data.write('RIFF', 0);
  data.writeUInt32LE(36 + length * count * 2, 4);
  data.write('WAVEfmt ', 8);
  data.writeUInt32LE(16, 16);
  data.writeUInt16LE(1, 20);
  data.writeUInt16LE(count, 22);
  data.writeUInt32LE(rate, 24);
  data.writeUInt32LE(rate * count * 2, 28);
  data.writeUInt16LE(count * 2, 32);
  data.writeUInt16LE(16, 34);
  data.write('data', 36);
  data.writeUInt32LE(length * count * 2, 40);
  for (let i = 0, at = 44; i < length; i++)
    for (const c of channels) {
      data.writeInt16LE(Math.max(-32768, Math.min(32767, Math.round(c[i]! * 32767))), at);
      at += 2;
    }
  writeFileSync(file, data);
}

/** Reads 16-bit or 32-bit float PCM from a file or from its bytes. */
export function readWav(file: string | Buffer): Wave[] {
  const d = typeof file === 'string' ? readFileSync(file) : file;
  let at = 12,
    count = 1,
    bits = 16;
  while (at < d.length) {
    const id = d.toString('latin1', at, at + 4);
    // A streamed file may have a wrong length for its last chunk.
    const size = Math.min(d.readUInt32LE(at + 4), d.length - at - 8);
    if (id === 'fmt ') {
      count = d.readUInt16LE(at + 10);
      bits = d.readUInt16LE(at + 22);
    }
    if (id === 'data') {
      const bytes = bits / 8,
        length = Math.floor(size / (bytes * count));
      return Array.from({ length: count }, (_, c) => {
        const out = new Float32Array(length);
        for (let i = 0; i < length; i++) {
          const p = at + 8 + (i * count + c) * bytes;
          out[i] = bits === 32 ? d.readFloatLE(p) : d.readInt16LE(p) / 32768;
        }
        return out;
      });
    }
    at += 8 + size + (size & 1);
  }
  throw new Error('no sound in the file');
}
