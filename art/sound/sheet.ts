/** Pictures of sounds: the waveform above the spectrogram (30 Hz to 16 kHz; dotted lines at 100 Hz, 1 kHz and 10 kHz). */
import { spawnSync } from 'node:child_process';
import { spectrum } from './measure.ts';
import { clamp, peak, sampleRate, type Wave } from './synth/wave.ts';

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
