import { type ChildProcess, spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import type { Reachable } from './testPlayer.ts';

/** Node's arguments for running a TypeScript file of this folder. */
export const runTypeScript = (file: string) => [
  '--import',
  new URL('runTypeScript.mjs', import.meta.url).href,
  fileURLToPath(new URL(file, import.meta.url)),
];

/** Starts the server in its own process on a free port of this machine, for tests and benchmarks. */
export async function startServerProcess(dataFolder: string): Promise<Reachable & { child: ChildProcess }> {
  const flags = ['--port', '0', '--host', '127.0.0.1', '--data', dataFolder];
  const child = spawn(process.execPath, [...runTypeScript('main.ts'), ...flags], {
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const codes = new Map<string, string>();
  const url = await new Promise<string>((resolve, reject) => {
    child.once('exit', () => reject(new Error('The server did not start.')));
    createInterface({ input: child.stdout }).on('line', (line) => {
      const [, phone, code] = /^Sign-in code for (\S+): (\d+)$/.exec(line) ?? [];
      if (phone && code) codes.set(phone, code);
      const address = /^Nuvaro is ready: (\S+)/.exec(line)?.[1];
      if (address) resolve(address.replace('localhost', '127.0.0.1'));
    });
  });
  return { child, codes, url };
}
