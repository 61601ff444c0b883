// Makes sure that the packages are installed and the client is built.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

function requireNode() {
  const needed = [20, 19];
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > needed[0] || (major === needed[0] && minor >= needed[1])) return;
  console.error(`Nuvaro needs Node ${needed.join('.')} or newer. This is Node ${process.versions.node}.`);
  process.exit(1);
}

/** Ends the process when the command fails; the command's own output says why. */
export function run(command, args, env = {}) {
  const done = spawnSync(command, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
  if (done.status === 0) return;
  const reason = done.error ? `: ${done.error.message}` : ', for the reason shown above';
  console.error(`\n"${[command, ...args].join(' ')}" failed${reason}.`);
  process.exit(done.status ?? 1);
}

const changedAt = (path) => (existsSync(path) ? statSync(path).mtimeMs : 0);

function newestIn(path) {
  if (!existsSync(path)) return 0;
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map((name) => newestIn(`${path}/${name}`)));
}

const readLock = (path) => (existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')).packages : {});

/**
 * Compares versions, not dates: git changes dates, and a needless install would remove packages that running processes
 * use.
 */
function isInstalled() {
  const installed = readLock(`${root}/node_modules/.package-lock.json`);
  const wanted = Object.entries(readLock(`${root}/package-lock.json`));
  // Optional packages may be for other platforms.
  return wanted.every(
    ([path, { optional, version }]) => !path || optional || installed[path]?.version === version,
  );
}

/** Whether the database has been compiled for this machine and its version of Node. */
export const hasNativeParts = () =>
  spawnSync(process.execPath, ['-e', "new (require('better-sqlite3'))(':memory:')"], { cwd: root }).status ===
  0;

export function installPackages({ withNativeParts = true } = {}) {
  requireNode();
  if (isInstalled() && (hasNativeParts() || !withNativeParts)) return;
  console.log('Installing packages ...');
  run('npm', ['ci', '--no-audit', '--no-fund', ...(withNativeParts ? [] : ['--ignore-scripts'])]);
}

export function buildClient() {
  // The last file that a build writes, so an interrupted build does not count.
  const built = changedAt(`${root}/build/media/asset-manifest.json.gz`);
  const sources = [
    'src',
    'public',
    'index.html',
    'effect-viewer',
    'model-rig-auto',
    'package.json',
    'package-lock.json',
    'vite.config.ts',
    'vite.tools.config.ts',
    'scripts/media',
  ];
  if (built > Math.max(...sources.map((path) => newestIn(`${root}/${path}`)))) return;
  console.log('Building the client ...');
  run('npm', ['run', '--silent', 'build']);
}
