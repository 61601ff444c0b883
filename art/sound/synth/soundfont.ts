import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { readWav } from './wav.ts';
import type { Wave } from './wave.ts';

/** cents may be any number: -50 is the Persian koron, +50 the sori. */
export type MidiNote = { at: number; seconds: number; note: number; velocity: number; cents?: number };

/** Program numbers count from 0. bank 128 is the drum channel. */
export type Voice = { program: number; bank?: number };

let fontFile: string | undefined;
function soundfont(): string {
  fontFile ??=
    process.env.SOUNDFONT ??
    execFileSync('dpkg', ['-L', 'fluid-soundfont-gm'], { encoding: 'utf8' })
      .split('\n')
      .find((f) => f.endsWith('.sf2'));
  if (!fontFile) throw new Error('install the Debian packages fluidsynth and fluid-soundfont-gm');
  return fontFile;
}

function variable(value: number): number[] {
  const out = [value & 127];
  for (let rest = value >> 7; rest > 0; rest >>= 7) out.unshift((rest & 127) | 128);
  return out;
}

/**
 * Pitch bend applies to a channel, not to a note, so notes of each tuning get their own channel: a koron must not
 * detune other notes that still ring.
 */
function midiFile(voice: Voice, notes: readonly MidiNote[], seconds: number): Buffer {
  const drums = voice.bank === 128;
  const tunings = [...new Set(notes.map((n) => n.cents ?? 0))];
  const free = drums ? [9] : [0, 1, 2, 3, 4, 5, 6, 7, 8, 10, 11, 12, 13, 14, 15];
  if (tunings.length > free.length) throw new Error('too many different tunings in one track');
  const events: { tick: number; order: number; bytes: number[] }[] = [];
  const add = (at: number, order: number, ...bytes: number[]) =>
    events.push({ tick: Math.max(0, Math.round(at * 10000)), order, bytes });
  tunings.forEach((cents, k) => {
    const ch = free[k]!;
    if (!drums) add(0, 0, 0xb0 | ch, 0, voice.bank ?? 0);
    add(0, 1, 0xc0 | ch, voice.program);
    const bend = Math.round(8192 + (cents / 200) * 8192);
    add(0, 2, 0xe0 | ch, bend & 127, bend >> 7);
  });
  for (const n of notes) {
    const ch = free[tunings.indexOf(n.cents ?? 0)]!;
    add(n.at + 0.01, 4, 0x90 | ch, n.note, Math.max(1, Math.min(127, Math.round(n.velocity))));
    add(n.at + 0.01 + n.seconds, 3, 0x80 | ch, n.note, 0);
  }
  add(seconds, 9, 0xff, 0x2f, 0);
  events.sort((a, b) => a.tick - b.tick || a.order - b.order);
  // 5000 ticks to a quarter note of half a second: one tick is 0.1 ms, so notes can be written in seconds.
  const track = [0, 0xff, 0x51, 3, 0x07, 0xa1, 0x20];
  let last = 0;
  for (const e of events) {
    track.push(...variable(e.tick - last), ...e.bytes);
    last = e.tick;
  }
  const head = Buffer.alloc(22);
  head.write('MThd', 0);
  head.writeUInt32BE(6, 4);
  head.writeUInt16BE(0, 8);
  head.writeUInt16BE(1, 10);
  head.writeUInt16BE(5000, 12);
  head.write('MTrk', 14);
  head.writeUInt32BE(track.length, 18);
  return Buffer.concat([head, Buffer.from(track)]);
}

/** Renders one voice without reverb and chorus, which are added in the mix. */
export function playNotes(voice: Voice, notes: readonly MidiNote[], seconds: number): [Wave, Wave] {
  const dir = mkdtempSync(join(tmpdir(), 'notes-'));
  try {
    const mid = join(dir, 'a.mid'),
      wav = join(dir, 'a.wav');
    writeFileSync(mid, midiFile(voice, notes, seconds + 0.01));
    execFileSync(
      'fluidsynth',
      [
        '-niq',
        '-R',
        '0',
        '-C',
        '0',
        '-g',
        '0.6',
        '-r',
        '44100',
        '-o',
        'synth.polyphony=512',
        '-O',
        'float',
        '-T',
        'wav',
        '-F',
        wav,
        soundfont(),
        mid,
      ],
      { stdio: 'ignore' },
    );
    const length = Math.round(seconds * 44100);
    // Notes are written 10 ms late, so that the pitch bend is set before the first one.
    const cut = (c: Wave) => {
      const out = new Float32Array(length);
      out.set(c.subarray(441, 441 + length));
      return out;
    };
    const [left, right] = readWav(wav);
    return [cut(left!), cut(right ?? left!)];
  } finally {
    rmSync(dir, { recursive: true });
  }
}

const shots = new Map<string, Wave>();

/** One recorded note as a mono buffer, to be mixed with synthesised sound. */
export function shot(voice: Voice, note: number, velocity = 100, seconds = 1, cents = 0): Wave {
  const key = JSON.stringify([voice, note, velocity, seconds, cents]);
  let buf = shots.get(key);
  if (!buf) {
    const [l, r] = playNotes(voice, [{ at: 0, seconds, note, velocity, cents }], seconds);
    buf = l.map((v, i) => (v + r[i]!) / 2);
    shots.set(key, buf);
  }
  return buf;
}
