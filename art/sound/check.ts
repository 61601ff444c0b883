/**
 * Measures sounds, and names what is wrong with them:
 *
 *   npx tsx art/sound/check.ts [--sheet picture.png] [file...]     (none: all that the client plays)
 * Prints one line of numbers for each file; the sheet shows waveforms and spectrograms. The exit code is 1 if a file is
 * too quiet, too loud, lost on a phone, or does not join its own start.
 */
import { basename, relative } from 'node:path';
import { faultsOf, heardFiles, heardLevel } from './heard.ts';
import { decode, measure, mono } from './measure.ts';
import { sheet } from './sheet.ts';
import type { Wave } from './synth/wave.ts';

const files = process.argv.slice(2);
const sheetAt = files.indexOf('--sheet');
const [, picture] = sheetAt < 0 ? [] : files.splice(sheetAt, 2);
const plotted: { name: string; buf: Wave }[] = [];

console.log(`${'name'.padEnd(50)}  secs   peak   LUFS  heard  phone  silence  attack    ring  centroid`);
for (const file of files.length > 0 ? files : heardFiles) {
  const channels = decode(file),
    path = relative(process.cwd(), file),
    name = path.replace(/^src\/(features\/game|assets)\/|download\//g, '');
  const { attack, centroid, lufs, peak, phone, ring, seconds, silence } = measure(channels);
  const levels = [peak, lufs, heardLevel(path, channels), phone].map((value) =>
    (value?.toFixed(1) ?? '').padStart(6),
  );
  console.log(
    name.padEnd(50),
    seconds.toFixed(2).padStart(5),
    ...levels,
    `${silence.toFixed(1).padStart(5)} ms ${attack.toFixed(0).padStart(4)} ms ${ring.toFixed(2).padStart(5)} s ${centroid.toFixed(0).padStart(6)} Hz`,
  );
  if (heardFiles.includes(path))
    for (const fault of faultsOf(path, channels)) {
      console.log(`    ${fault}`);
      process.exitCode = 1;
    }
  if (picture) plotted.push({ name: basename(file), buf: mono(channels) });
}
if (picture) sheet(picture, plotted);
