/**
 * Measures sounds and plots them:
 *
 *   npx tsx check.ts [--loop] [--sheet picture.png] file...
 * Prints one line of numbers for each file; the sheet shows the waveform above the spectrogram (30 Hz to 16 kHz; dotted
 * lines at 100 Hz, 1 kHz and 10 kHz). With --loop the join of end and start is measured too.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import { basename } from 'node:path';
import { filter } from './synth/filter.ts';
import { burst, lufs } from './synth/loudness.ts';
import { fft } from './synth/room.ts';
import { readWav } from './synth/wav.ts';
import { clamp, peak, rms, sampleRate, toDb, type Wave } from './synth/wave.ts';

export function decode(file: string): Wave[] {
  // Keeps the number of channels: ffmpeg lowers the level by 3 dB when it converts mono to stereo.
  return readWav(
    execFileSync(
      'ffmpeg',
      ['-v', 'error', '-i', file, '-f', 'wav', '-c:a', 'pcm_f32le', '-ar', String(sampleRate), '-'],
      { maxBuffer: 1 << 30 },
    ),
  );
}

const mono = (c: Wave[]) => (c[1] ? c[0]!.map((v, i) => (v + c[1]![i]!) / 2) : c[0]!);

/** Power spectrum of a section, by frequency. */
function spectrum(b: Wave, start: number, size: number): Float64Array {
  const re = new Float64Array(size),
    im = new Float64Array(size),
    out = new Float64Array(size / 2);
  for (let i = 0; i < size; i++)
    re[i] = (b[start + i] ?? 0) * (0.5 - 0.5 * Math.cos((2 * Math.PI * i) / size));
  fft(re, im);
  for (let k = 0; k < size / 2; k++) out[k] = re[k]! ** 2 + im[k]! ** 2;
  return out;
}

function centroid(b: Wave): number {
  let sum = 0,
    weighted = 0;
  for (let at = 0; at < b.length; at += 512)
    spectrum(b, at - 256, 1024).forEach((p, k) => {
      sum += p;
      weighted += (p * k * sampleRate) / 1024;
    });
  return weighted / (sum + 1e-12);
}

/** Envelope in steps of 1 ms. */
function envelope(b: Wave): number[] {
  const step = Math.round(sampleRate / 1000),
    out: number[] = [];
  for (let at = 0; at < b.length; at += step) out.push(rms(b.subarray(at, at + step * 3)));
  return out;
}

export function measure(channels: Wave[]) {
  const b = mono(channels),
    top = peak(b),
    env = envelope(b);
  const loudest = Math.max(...env),
    at = env.indexOf(loudest);
  const first = b.findIndex((v) => Math.abs(v) > top * 0.03);
  const rise = env.findIndex((v) => v > loudest * 0.7);
  let fall = env.length - 1;
  while (fall > at && env[fall]! < loudest * 0.1) fall--;
  // A phone's speaker plays almost nothing below 300 Hz.
  const phone = channels.map((c) => filter(filter(c, 'hp', 300), 'hp', 300));
  return {
    seconds: b.length / sampleRate,
    peak: toDb(Math.max(...channels.map(peak))),
    lufs: b.length > sampleRate * 4 ? lufs(channels) : burst(b),
    silence: (first / sampleRate) * 1000,
    attack: Math.max(0, rise - (first / sampleRate) * 1000),
    ring: (fall - at) / 1000,
    centroid: centroid(b),
    phone: lufs(phone) - lufs(channels),
    dc: b.reduce((s, v) => s + v, 0) / b.length,
  };
}

/** How much the join of a loop differs from its surroundings. */
export function seam(channels: Wave[]) {
  const b = mono(channels),
    n = b.length;
  const ring = (i: number) => b[(i + n) % n]!;
  const jump = Math.abs(ring(0) - ring(-1));
  let usual = 0;
  for (let i = -2000; i < 2000; i++) usual = Math.max(usual, Math.abs(ring(i) - ring(i - 1)));
  const around = Float32Array.from({ length: 4096 }, (_, i) => ring(i - 2048));
  const high = (s: Float64Array) => s.subarray(743).reduce((x, v) => x + v, 0);
  // Energy above 8 kHz at the join compared with just before it: a click is broadband.
  const before = Float32Array.from({ length: 4096 }, (_, i) => ring(i - 8192));
  const step = sampleRate / 100,
    quiet = rms(b) / 10;
  let last = n;
  while (last > step && rms(b.subarray(last - step, last)) < quiet) last -= step;
  return {
    jump,
    usual,
    /** Seconds before the join that are 20 dB quieter than the whole. */
    pause: (n - last) / sampleRate,
    click:
      10 * Math.log10((high(spectrum(around, 0, 4096)) + 1e-9) / (high(spectrum(before, 0, 4096)) + 1e-9)),
    end: toDb(rms(b.subarray(n - 2205))),
    start: toDb(rms(b.subarray(0, 2205))),
  };
}

// ---------------------------------------------------------------- pictures

const width = 460,
  waveHeight = 70,
  specHeight = 190,
  title = 22;
const palette = [
  [13, 8, 40],
  [70, 18, 110],
  [160, 42, 110],
  [235, 100, 60],
  [252, 190, 60],
  [255, 255, 210],
];

function draw(b: Wave): Uint8Array {
  const height = title + waveHeight + specHeight,
    px = new Uint8Array(width * height * 3).fill(18);
  const dot = (x: number, y: number, c: number[]) => px.set(c, (y * width + x) * 3);
  const top = peak(b) || 1;
  const size = b.length < sampleRate * 2 ? 1024 : 4096,
    cols: Float64Array[] = [];
  let most = 0;
  for (let x = 0; x < width - 6; x++) {
    const from = Math.floor((x / (width - 6)) * b.length),
      to = Math.max(from + 1, Math.floor(((x + 1) / (width - 6)) * b.length));
    let lo = 0,
      hi = 0;
    for (let i = from; i < to; i++) {
      lo = Math.min(lo, b[i]!);
      hi = Math.max(hi, b[i]!);
    }
    const mid = title + waveHeight / 2,
      half = waveHeight / 2 - 2;
    for (let y = Math.round(mid - (hi / top) * half); y <= Math.round(mid - (lo / top) * half); y++)
      dot(x, y, [21, 220, 235]);
    const s = spectrum(b, Math.round((from + to) / 2 - size / 2), size);
    cols.push(s);
    for (const v of s) most = Math.max(most, v);
  }
  cols.forEach((s, x) => {
    for (let y = 0; y < specHeight; y++) {
      const hz = 30 * (16000 / 30) ** (1 - y / specHeight),
        next = 30 * (16000 / 30) ** (1 - (y - 1) / specHeight);
      const a = (hz * size) / sampleRate,
        z = Math.max(a + 1, (next * size) / sampleRate);
      let v = 0;
      for (let k = Math.floor(a); k < z && k < size / 2; k++) v = Math.max(v, s[k]!);
      const level = clamp(1 + (10 * Math.log10(v / most + 1e-12)) / 75, 0, 0.9999) * (palette.length - 1);
      const p = palette[Math.floor(level)]!,
        q = palette[Math.floor(level) + 1]!,
        u = level % 1;
      dot(
        x,
        title + waveHeight + y,
        p.map((c, i) => c + (q[i]! - c) * u),
      );
    }
  });
  for (const hz of [100, 1000, 10000]) {
    const y = Math.round(title + waveHeight + specHeight * (1 - Math.log(hz / 30) / Math.log(16000 / 30)));
    for (let x = 0; x < width - 6; x += 8) dot(x, y, [210, 210, 230]);
  }
  return px;
}

export function sheet(file: string, sounds: { name: string; buf: Wave }[], columns = 4): void {
  const height = title + waveHeight + specHeight,
    rows = Math.ceil(sounds.length / columns);
  const all = Buffer.alloc(width * columns * height * rows * 3, 18);
  const labels: string[] = [];
  sounds.forEach(({ name, buf }, k) => {
    const x0 = (k % columns) * width,
      y0 = Math.floor(k / columns) * height,
      px = draw(buf);
    for (let y = 0; y < height; y++)
      all.set(px.subarray(y * width * 3, (y + 1) * width * 3), ((y0 + y) * width * columns + x0) * 3);
    labels.push(
      `drawtext=text='${name}  ${(buf.length / sampleRate).toFixed(2)} s':x=${x0 + 4}:y=${y0 + 4}:fontsize=15:fontcolor=white`,
    );
  });
  const done = spawnSync(
    'ffmpeg',
    [
      '-v',
      'error',
      '-y',
      '-f',
      'rawvideo',
      '-pix_fmt',
      'rgb24',
      '-s',
      `${width * columns}x${height * rows}`,
      '-i',
      '-',
      '-vf',
      labels.join(','),
      '-frames:v',
      '1',
      file,
    ],
    { input: all },
  );
  if (done.status) throw new Error(String(done.stderr));
}

if (process.argv[1]?.endsWith('check.ts')) {
  const args = process.argv.slice(2),
    files: string[] = [];
  let loop = false,
    picture = '';
  while (args.length) {
    const a = args.shift()!;
    if (a === '--loop') loop = true;
    else if (a === '--sheet') picture = args.shift()!;
    else files.push(a);
  }
  const sounds = files.map((f) => ({ name: basename(f), channels: decode(f) }));
  console.log('name'.padEnd(26), ' secs   peak   LUFS  silence  attack   ring  centroid  phone');
  for (const { name, channels } of sounds) {
    const m = measure(channels);
    console.log(
      name.padEnd(26),
      `${m.seconds.toFixed(2).padStart(5)} ${m.peak.toFixed(1).padStart(6)} ${m.lufs.toFixed(1).padStart(6)} ${m.silence.toFixed(1).padStart(5)} ms ${m.attack.toFixed(0).padStart(4)} ms ${m.ring.toFixed(2).padStart(5)} s ${m.centroid.toFixed(0).padStart(6)} Hz ${m.phone.toFixed(1).padStart(6)}`,
    );
    if (loop) {
      const s = seam(channels);
      // When a phrase starts after near silence, its first note is not a click.
      const verdict = s.end < s.start - 20 ? 'starts out of quiet' : `click ${s.click.toFixed(1)} dB`;
      console.log(
        `    join: step ${s.jump.toFixed(4)} (largest near it ${s.usual.toFixed(4)}), ${verdict}, pause ${s.pause.toFixed(2)} s, end ${s.end.toFixed(0)} dB, start ${s.start.toFixed(0)} dB`,
      );
    }
  }
  if (picture)
    sheet(
      picture,
      sounds.map(({ name, channels }) => ({ name, buf: mono(channels) })),
    );
}
