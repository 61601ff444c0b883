/**
 * Renders the project's sounds to the folders where they are used:
 *
 *   npx tsx art/sound/render.ts [part of a path...]     (none: all)
 * REPORT=1 prints the loudness of every track and its dissonant notes.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdirSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { speech } from './effects/speech.ts';
import { effects, music } from './sounds.ts';
import { writeWav } from './synth/wav.ts';
import { gain, type Wave } from './synth/wave.ts';

const root = join(dirname(fileURLToPath(import.meta.url)), '../..');
const wanted = process.argv.slice(2);
const want = (path: string) => wanted.length === 0 || wanted.some((part) => path.includes(part));

/** LAME scales its input by 0.95 at these rates; without this factor the result would be 0.45 dB too quiet. */
const lameScale = 1 / 0.95;

/** Keeps the Xing frame, in which the encoder states its padding: players need it for a gapless loop. */
function writeMp3(file: string, channels: Wave[]): void {
  const wav = `${file}.wav`;
  writeWav(
    wav,
    channels.map((channel) => gain(channel, lameScale)),
  );
  const options = ['-c:a', 'libmp3lame', '-b:a', '96k', '-map_metadata', '-1', '-id3v2_version', '0'];
  execFileSync('ffmpeg', ['-v', 'error', '-y', '-i', wav, ...options, file]);
  rmSync(wav);
}

function save(path: string, channels: Wave[]): string {
  const file = join(root, path);
  mkdirSync(dirname(file), { recursive: true });
  if (path.endsWith('.mp3')) writeMp3(file, channels);
  else writeWav(file, channels);
  console.log(path);
  return file;
}

for (const { make, to } of music) {
  const [first, ...others] = to;
  if (!first || !to.some(want)) continue;
  const score = make();
  const file = save(first, score.render());
  if (process.env.REPORT) console.log(score.clashes().join('\n'));
  for (const other of others) {
    mkdirSync(dirname(join(root, other)), { recursive: true });
    copyFileSync(file, join(root, other));
    console.log(other);
  }
}
for (const [folder, sounds] of Object.entries(effects))
  for (const [name, make] of Object.entries(sounds))
    if (want(`${folder}/${name}`)) save(`${folder}/${name}`, [make()]);

const microphone = 'e2e/media/voice-tone.wav';
if (want(microphone)) {
  const file = join(root, microphone);
  mkdirSync(dirname(file), { recursive: true });
  writeWav(file, [speech()], 48000);
  console.log(microphone);
}
