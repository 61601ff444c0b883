// Runs every check of the project: style, import rules and types, then unit and browser tests.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { hasNativeParts, installPackages, root, run } from './ready.mjs';

function onPath(name) {
  const found = spawnSync('which', [name], { encoding: 'utf8' });
  return found.status === 0 ? found.stdout.trim() : '';
}

function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const name of ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']) {
    const path = onPath(name);
    if (path) return path;
  }
  return '';
}

function chromiumOrExit() {
  const found = findChromium();
  if (found) return found;
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log('Installing Chromium from the system packages ...');
    run('apt-get', ['update', '-q']);
    run('apt-get', ['install', '-y', '-q', 'chromium'], { DEBIAN_FRONTEND: 'noninteractive' });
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

/** Paths of the failed test files; empty when the run failed for another reason. */
function failedFiles(report) {
  if (!existsSync(report)) return [];
  const { testResults } = JSON.parse(readFileSync(report, 'utf8'));
  return testResults.filter(({ status }) => status === 'failed').map(({ name }) => name);
}

/**
 * Browser tests that fail run once more by themselves, with new servers, browsers and players; a second failure counts,
 * and so does the first of any other test.
 */
function runTests(env) {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-report-'));
  const report = join(folder, 'report.json');
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const { status } = spawnSync('npx', ['vitest', 'run', '--project', '!unit-client', ...reporters], {
    stdio: 'inherit',
    env: { ...process.env, ...env },
  });
  const failed = status === 0 ? [] : failedFiles(report);
  rmSync(folder, { recursive: true });
  if (status === 0) return;
  if (failed.length === 0 || !failed.every((path) => path.startsWith(`${root}e2e/`)))
    process.exit(status || 1);
  console.log(`\nFailed once, starting anew:\n${failed.join('\n')}`);
  run('npx', ['vitest', 'run', ...failed], env);
  console.log(`\nPassed only at the second try:\n${failed.join('\n')}`);
}

process.chdir(root);
installPackages({ withNativeParts: false });
const chromium = chromiumOrExit();
const steps = [
  runBeside('run', '--silent', 'check'),
  runBeside('run', '--silent', 'build'),
  runBeside('exec', '--', 'vitest', 'run', '--project', 'unit-client'),
];
// Compiling the database takes a minute, and none of the others needs it.
if (!hasNativeParts()) steps.push(runBeside('rebuild', 'better-sqlite3'));
if ((await Promise.all(steps)).includes(false)) process.exit(1);
runTests({ CHROMIUM: chromium });
