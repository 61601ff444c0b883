// What has to be there before anything else runs: the installed packages and a built client.
import { spawnSync } from 'node:child_process';
import { existsSync, readdirSync, statSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

export function run(command, args, env = {}) {
  const done = spawnSync(command, args, { cwd: root, stdio: 'inherit', env: { ...process.env, ...env } });
  if (done.status !== 0) process.exit(done.status ?? 1);
}

const changedAt = (path) => (existsSync(path) ? statSync(path).mtimeMs : 0);

function newestIn(path) {
  if (!existsSync(path)) return 0;
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map((name) => newestIn(`${path}/${name}`)));
}

export function installPackages() {
  const installed = changedAt(`${root}/node_modules/.package-lock.json`);
  if (installed >= changedAt(`${root}/package-lock.json`)) return;
  console.log('Installing packages ...');
  run('npm', ['ci', '--no-audit', '--no-fund']);
}

export function buildClient() {
  const built = changedAt(`${root}/build/web/index.html`);
  const sources = ['src', 'public', 'index.html', 'package-lock.json', 'vite.config.ts', 'scripts/media'];
  if (built > Math.max(...sources.map((path) => newestIn(`${root}/${path}`)))) return;
  console.log('Building the client ...');
  run('npm', ['run', '--silent', 'build']);
}
