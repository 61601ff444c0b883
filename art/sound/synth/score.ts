/**
 * Music as text. A bar is a row of tokens that share it evenly, bars are parted
 * by "|":
 *
 *   1 5 8      degrees of the mode; 8 is the tonic above
 *   5, 3'      an octave lower, higher (may be repeated)
 *   Ek4 C#5    note names (k koron, s sori)
 *   1+5        together, spread like a strum
 *   .  _       rest; hold the note before
 *   3!  3?     accent; soft
 *   3%         tremolo (riz) for the length of the note
 *   3^         short grace note from the degree above
 *
 * Drum tracks use one letter for each stroke, with ! and ? too.
 */

import { type StrokeName, stroke } from './drums.ts';
import { type Master, mixLoop, type Stem, type TrackOptions, tail } from './mix.ts';
import { degree, type Mode, noteNumber } from './modes.ts';
import { seeded } from './random.ts';
import { type MidiNote, playNotes, type Voice } from './soundfont.ts';
import { mixInto, sampleRate, silence, type Wave } from './wave.ts';

type PitchedOptions = TrackOptions & {
  voice: Voice;
  /** Seconds that a plucked note rings past its written length. */
  ring?: number;
  /** Semitones. */
  transpose?: number;
};

/**
 * Applies a figure to chords, one for each bar: letters a to h are the chord's notes, so that one figure fits a whole
 * phrase with small steps between the chords. figure("a . c d? . b", [[1, 3, 5, 8], [1, 4, 6, 8]])
 */
export function figure(pattern: string, chords: readonly (readonly (number | string)[])[]): string {
  const bars = pattern.split('|');
  return chords
    .map((chord, k) => bars[k % bars.length]!.replace(/[a-h]/g, (c) => String(chord[c.charCodeAt(0) - 97])))
    .join(' | ');
}

type Play = { velocity?: number; times?: number; mode?: Mode; late?: number };

export class Score {
  readonly seconds: number;
  private readonly stems: Stem[] = [];
  private readonly kicks: number[] = [];
  private readonly sounding: { track: string; at: number; until: number; pitch: number }[] = [];

  constructor(
    readonly o: Master & {
      name: string;
      /** Seconds of one bar. */
      bar: number;
      bars: number;
      mode: Mode;
    },
  ) {
    this.seconds = o.bar * o.bars;
  }

  /** A track of soundfont notes. */
  track(name: string, options: PitchedOptions) {
    const notes: MidiNote[] = [];
    const r = seeded(this.o.name + name);
    const human = options.human ?? 5;
    const length = this.seconds + tail;
    this.stems.push({ name, options, render: () => playNotes(options.voice, notes, length) });

    const put = (at: number, seconds: number, pitch: number, velocity: number) => {
      const exact = pitch + (options.transpose ?? 0);
      if (seconds > 0.07 && options.voice.bank !== 128)
        this.sounding.push({
          track: name,
          at,
          until: at + seconds + Math.min(0.35, options.ring ?? 0),
          pitch: exact,
        });
      const note = Math.ceil(exact - 0.001);
      notes.push({
        at: Math.max(0, at + (human / 1000) * (0.6 + 0.5 * r.gauss())),
        seconds: Math.min(seconds + (options.ring ?? 0), length - at - 0.1),
        note,
        cents: Math.round((exact - note) * 100),
        velocity: velocity * (1 + (human / 100) * r.gauss()),
      });
    };

    const self = {
      /** Writes a pattern starting at a bar (the first bar is 0). */
      play: (bar: number, pattern: string, p: Play = {}) => {
        const m = p.mode ?? this.o.mode;
        this.each(bar, pattern, p.times ?? 1, (at, step, token, hold) => {
          const seconds = step * hold;
          const velocity = (p.velocity ?? 80) * (token.includes('!') ? 1.25 : token.includes('?') ? 0.7 : 1);
          const parts = token.split('+');
          parts.forEach((part, k) => {
            const grace = part.includes('^'),
              roll = part.includes('%');
            const core = part.replace(/[!?%^]/g, '');
            const d = /^(\d+)([,']*)$/.exec(core);
            const shift = d ? [...d[2]!].reduce((s, c) => s + (c === "'" ? 12 : -12), 0) : 0;
            const pitch = d ? degree(m, Number(d[1])) + shift : noteNumber(core);
            const start = at + (p.late ?? 0) + k * 0.013;
            if (grace && d) put(start - 0.062, 0.06, degree(m, Number(d[1]) + 1) + shift, velocity * 0.62);
            if (!roll) put(start, seconds, pitch, velocity);
            else {
              // A roll of about 13 strokes a second, swelling and fading.
              const count = Math.max(2, Math.round(seconds * 13));
              for (let i = 0; i < count; i++) {
                const swell = 0.55 + 0.35 * Math.sin((Math.PI * (i + 0.5)) / count) + (i % 2 ? -0.04 : 0.04);
                put(start + (seconds * i) / count, seconds / count, pitch, velocity * swell);
              }
            }
          });
        });
        return self;
      },
    };
    return self;
  }

  /** A track of drum strokes; letters maps the letters of its patterns to names in drums.ts. */
  drums(name: string, letters: Record<string, StrokeName>, options: TrackOptions = {}) {
    const hits: { at: number; stroke: StrokeName; velocity: number; turn: number }[] = [];
    const r = seeded(this.o.name + name);
    const human = options.human ?? 4;
    this.stems.push({
      name,
      options,
      render: () => {
        const out = silence(this.seconds + tail);
        const made = new Map<string, Wave>();
        for (const h of hits) {
          // Alternates between four takes of each stroke, so that no two neighbours are equal.
          const key = `${h.stroke}${h.turn % 4}`;
          const b = made.get(key) ?? stroke(h.stroke, h.turn % 4);
          made.set(key, b);
          mixInto(out, b, h.at, h.velocity ** 1.4 * 0.5);
        }
        return [out, out];
      },
    });
    const self = {
      play: (bar: number, pattern: string, p: Play = {}) => {
        this.each(bar, pattern, p.times ?? 1, (at, _step, token) => {
          const name = letters[token[0]!];
          if (!name) throw new Error(`${this.o.name}: no stroke for "${token}"`);
          const accent = token.includes('!') ? 1.25 : token.includes('?') ? 0.6 : 1;
          const late = human ? (human / 1000) * (0.6 + 0.5 * r.gauss()) : 0;
          const start = Math.max(0, at + late + (p.late ?? 0));
          if (name === 'kick') this.kicks.push(start);
          hits.push({
            at: start,
            stroke: name,
            velocity: ((p.velocity ?? 80) / 100) * accent * (1 + (human / 60) * r.gauss()),
            turn: hits.length,
          });
        });
        return self;
      },
    };
    return self;
  }

  /** A track of rendered sound, for anything but notes and drum strokes. */
  sound(name: string, options: TrackOptions, render: (seconds: number) => Wave) {
    this.stems.push({
      name,
      options,
      render: () => {
        const b = new Float32Array(Math.round((this.seconds + tail) * sampleRate));
        b.set(render(this.seconds).subarray(0, b.length));
        return [b, b];
      },
    });
  }

  /**
   * Simultaneous notes of different tracks that are a semitone or less apart (ignoring octaves) for longer than a short
   * time. A few are fine; many in a row are a wrong chord.
   */
  clashes(): string[] {
    const out: string[] = [],
      names = ['C', 'C#', 'D', 'Eb', 'E', 'F', 'F#', 'G', 'G#', 'A', 'Bb', 'B'];
    const name = (p: number) => `${names[Math.ceil(p) % 12]}${p % 1 ? 'k' : ''}`;
    for (const a of this.sounding)
      for (const b of this.sounding) {
        const apart = Math.abs(a.pitch - b.pitch) % 12,
          near = Math.min(apart, 12 - apart);
        const from = Math.max(a.at, b.at),
          span = Math.min(a.until, b.until) - from;
        if (a.track < b.track && near > 0.1 && near < 1.1 && span > 0.2)
          out.push(
            `bar ${(from / this.o.bar).toFixed(2)}: ${a.track} ${name(a.pitch)} against ${b.track} ${name(b.pitch)} for ${span.toFixed(2)} s`,
          );
      }
    return out.sort((x, y) => parseFloat(x.slice(4)) - parseFloat(y.slice(4)));
  }

  private each(
    bar: number,
    pattern: string,
    times: number,
    put: (at: number, step: number, token: string, hold: number) => void,
  ) {
    const bars = Array.from({ length: times }, () => pattern.split('|'))
      .flat()
      .map((b) => b.trim().split(/\s+/));
    const steps = bars.flatMap((tokens, k) =>
      tokens.map((token, i) => ({
        token,
        step: this.o.bar / tokens.length,
        at: (bar + k) * this.o.bar + (i * this.o.bar) / tokens.length,
      })),
    );
    if (bar + bars.length > this.o.bars)
      throw new Error(`${this.o.name}: pattern from bar ${bar} runs past the end`);
    steps.forEach((s, i) => {
      if (s.token === '.' || s.token === '_') return;
      let until = i + 1,
        seconds = s.step;
      while (steps[until]?.token === '_') seconds += steps[until++]!.step;
      put(s.at, s.step, s.token, seconds / s.step);
    });
  }

  /** The finished piece, an exact loop. */
  render(): [Wave, Wave] {
    return mixLoop(this.stems, this.kicks, this.seconds, this.o);
  }
}
