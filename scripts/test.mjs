// Runs every check of the project, fastest first: style and import rules, types, unit tests, browser tests.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { installPackages, root, run } from './ready.mjs';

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

/** Paths of the failed test files; null when the run failed for another reason. */
function failedFiles(report) {
  if (!existsSync(report)) return null;
  const { testResults } = JSON.parse(readFileSync(report, 'utf8'));
  const failed = testResults.filter(({ status }) => status === 'failed').map(({ name }) => name);
  return failed.length > 0 ? failed : null;
}

/** Runs each failed file once more by itself, with new servers, browsers and players; a second failure counts. */
function runBrowserTests(chromium) {
  const folder = mkdtempSync(join(tmpdir(), 'nuvaro-report-'));
  const report = join(folder, 'report.json');
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
  const args = ['vitest', 'run', '--project', 'browser', ...reporters];
  const { status } = spawnSync('npx', args, {
    stdio: 'inherit',
    env: { ...process.env, CHROMIUM: chromium },
  });
  const failed = status === 0 ? [] : failedFiles(report);
  rmSync(folder, { recursive: true });
  if (!failed) process.exit(status || 1);
  if (failed.length === 0) return;
  console.log(`\nFailed once, starting anew:\n${failed.join('\n')}`);
  run('npx', ['vitest', 'run', '--project', 'browser', ...failed], { CHROMIUM: chromium });
  console.log(`\nPassed only at the second try:\n${failed.join('\n')}`);
}

process.chdir(root);
installPackages();
const chromium = chromiumOrExit();
run('npm', ['run', '--silent', 'check']);
run('npm', ['run', '--silent', 'build']);
run('npx', ['vitest', 'run', '--project', 'unit']);
runBrowserTests(chromium);
