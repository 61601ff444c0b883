// Makes sure that the packages are installed and the client is built.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

function requireNode() {
  const needed = [20, 19];
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > needed[0] || (major === needed[0] && minor >= needed[1])) return;
  console.error(`Nuvaro needs Node ${needed.join('.')} or newer. This is Node ${process.versions.node}.`);
  process.exit(1);
}
requireNode();

/** Windows has npm beside Node, and starts its command only through a shell; so Node runs the script behind it. */
const npmScript = join(dirname(process.execPath), 'node_modules/npm/bin/npm-cli.js');
const npm = existsSync(npmScript) ? [process.execPath, npmScript] : ['npm'];

export const spawnNpm = (args, options) => spawn(npm[0], [...npm.slice(1), ...args], options);

/**
 * Ends the process when the command fails; the command's own output says why, and `advice` what to do. A signal ends the
 * process only after the command: npm tidies up first, which would destroy what the next start installs.
 */
export async function run(command, args, { advice = '', env = {} } = {}) {
  const options = { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } };
  const started = command === 'npm' ? spawnNpm(args, options) : spawn(command, args, options);
  let isStopped = false;
  const stop = (signal) => {
    if (!isStopped) console.log('\nStopping ...');
    isStopped = true;
    // Windows would end it at once, and has told it about Ctrl-C itself.
    if (process.platform !== 'win32') started.kill(signal);
  };
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
  let reason = ', for the reason shown above';
  const [status] = await once(started, 'exit').catch((error) => {
    reason = `: ${error.message}`;
    return [1];
  });
  for (const signal of ['SIGINT', 'SIGTERM']) process.off(signal, stop);
  if (isStopped) process.exit(1);
  if (status === 0) return;
  console.error(`\n"${[command, ...args].join(' ')}" failed${reason}.`);
  if (advice) console.error(advice);
  process.exit(status ?? 1);
}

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

export const compilerAdvice =
  'Where npm cannot download the database ready for use, compiling it needs Python, make and a C++ compiler ' +
  '(Debian, Ubuntu: sudo apt-get install python3 make g++).';

export async function installPackages({ withNativeParts = true } = {}) {
  if (!isInstalled()) {
    console.log('Installing packages ...');
    // With NODE_ENV=production npm would leave out the development packages.
    await run('npm', ['ci', '--include=dev', '--ignore-scripts', '--no-audit', '--no-fund']);
  }
  if (!withNativeParts || hasNativeParts()) return;
  console.log('Preparing the database ...');
  await run('npm', ['rebuild', 'better-sqlite3'], { advice: compilerAdvice });
}

/** A digest of the variables that Vite puts into the client. */
export function clientSettings() {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'));
  return createHash('sha256').update(JSON.stringify(settings.sort())).digest('hex');
}

function isBuilt() {
  const pages = `${root}/build/pages`;
  // Each build has a folder that is named after its time.
  const latest = existsSync(pages) ? Math.max(0, ...readdirSync(pages).map(Number)) : 0;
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
    ...readdirSync(root).filter((name) => name.startsWith('.env')),
  ];
  if (latest <= Math.max(...sources.map((path) => newestIn(`${root}/${path}`)))) return false;
  return JSON.parse(readFileSync(`${pages}/${latest}/build.json`, 'utf8')).settings === clientSettings();
}

export async function buildClient() {
  if (isBuilt()) return;
  console.log('Building the client ...');
  await run('npm', ['run', '--silent', 'build']);
}
