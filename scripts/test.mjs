// Runs every check of the project: style, import rules and types, then unit and browser tests.
import { spawn, spawnSync } from 'node:child_process';
import { compilerAdvice, hasNativeParts, installPackages, root, run } from './ready.mjs';

function onPath(name) {
  const found = spawnSync('which', [name], { encoding: 'utf8' });
  return found.status === 0 ? found.stdout.trim() : '';
}

function findChromium() {
  for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
    const path = onPath(name);
    if (path) return path;
  }
  return '';
}

async function chromiumOrExit() {
  const chosen = process.env.CHROMIUM;
  if (chosen) {
    if (onPath(chosen)) return onPath(chosen);
    console.error(`CHROMIUM is set to "${chosen}", which is no program.`);
    process.exit(1);
  }
  const found = findChromium();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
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
  const started = spawn('npm', command, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] });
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
await run('npx', ['vitest', 'run', '--project', '!unit-client'], { env: { CHROMIUM: chromium } });
