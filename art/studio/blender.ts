import { spawnSync } from 'node:child_process';
import { join, resolve } from 'node:path';

const art = resolve(import.meta.dirname, '..');

/** Runs a Python script of `art/` in Blender, such as "castle/levels.py", with these arguments. */
export function blender(script: string, ...words: string[]) {
  const args = ['-b', '--python-exit-code', '1', '-P', join(art, 'run.py'), '--', script, ...words];
  const { status, error } = spawnSync('blender', args, { stdio: ['ignore', 'inherit', 'inherit'] });
  if (status !== 0) throw error ?? new Error(`${script} ended with ${status}`);
}
