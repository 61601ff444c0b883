// Runs every check of the project: style, import rules and types, then unit and browser tests.
import { accessSync, constants, statSync } from 'node:fs';
import { basename, delimiter, resolve } from 'node:path';
import { compilerAdvice, hasNativeParts, installPackages, root, run, spawnNpm } from './ready.mjs';

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}

/** Path of a program, which is named as in a terminal; empty if there is none. */
function findProgram(name) {
  const folders = name === basename(name) ? process.env.PATH.split(delimiter) : ['.'];
  return folders.map((folder) => resolve(folder, name)).find(isProgram) ?? '';
}

function findChromium() {
  for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
    const path = findProgram(name);
    if (path) return path;
  }
  return '';
}

async function chromiumOrExit() {
  const chosen = process.env.CHROMIUM;
  if (chosen) {
    const path = findProgram(chosen);
    if (path) return path;
    console.error(`CHROMIUM is set to "${chosen}", which is no program.`);
    process.exit(1);
  }
  const found = findChromium();
  if (found) return found;
  if (process.getuid?.() === 0 && findProgram('apt-get')) {
    console.log('Installing Chromium from the system packages ...');
    await run('apt-get', ['update', '-q']);
    await run('apt-get', ['install', '-y', '-q', 'chromium'], { env: { DEBIAN_FRONTEND: 'noninteractive' } });
    const installed = findChromium();
    if (installed) return installed;
  }
  console.error(
    'The browser tests need Chromium. Install it (Debian, Ubuntu: sudo apt-get install chromium) ' +
      'or set CHROMIUM to the path of its program, then run the tests again.',
  );
  process.exit(1);
}

/** Prints the output in one piece, as several commands run at once. Resolves to whether the command succeeded. */
function runBeside(...command) {
  const started = spawnNpm(command, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] });
  let output = '';
  for (const stream of [started.stdout, started.stderr]) {
    stream.setEncoding('utf8').on('data', (text) => {
      output += text;
    });
  }
  return new Promise((resolve) => {
    started.on('close', (status) => {
      console.log(`\n> npm ${command.join(' ')}\n${output.trimEnd()}`);
      if (status !== 0) console.error(`"npm ${command.join(' ')}" failed, for the reason shown above.`);
      resolve(status === 0);
    });
  });
}

process.chdir(root);
const chromium = await chromiumOrExit();
await installPackages({ withNativeParts: false });
const steps = [
  runBeside('run', '--silent', 'check'),
  runBeside('run', '--silent', 'build'),
  runBeside('exec', '--', 'vitest', 'run', '--project', 'unit-client'),
];
// Compiling the database takes a minute, and none of the others needs it.
if (!hasNativeParts()) steps.push(runBeside('rebuild', 'better-sqlite3'));
if ((await Promise.all(steps)).includes(false)) {
  if (!hasNativeParts()) console.error(compilerAdvice);
  process.exit(1);
}
await run('npm', ['exec', '--', 'vitest', 'run', '--project', '!unit-client'], {
  env: { CHROMIUM: chromium },
});
