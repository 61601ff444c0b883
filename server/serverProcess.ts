import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { createSentCodes } from './sentCodes.ts';
import type { Reachable } from './testPlayer.ts';

/** Node's arguments for running a TypeScript file of this folder. */
export const runTypeScript = (file: string) => [
  '--import',
  new URL('runTypeScript.mjs', import.meta.url).href,
  fileURLToPath(new URL(file, import.meta.url)),
];

/** The server in its own process on a free port of this machine, for tests and benchmarks. */
export class ServerProcess implements Reachable {
  readonly dataFolder: string;
  port = 0;
  readonly #codes = createSentCodes();
  #child: ChildProcess | null = null;

  readonly #flags: string[];

  private constructor(dataFolder: string, flags: string[]) {
    this.dataFolder = dataFolder;
    this.#flags = flags;
  }

  /** `flags` are further options of the server. */
  static async start(
    dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-process-')),
    ...flags: string[]
  ): Promise<ServerProcess> {
    const server = new ServerProcess(dataFolder, flags);
    await server.start();
    return server;
  }

  get url() {
    return `http://127.0.0.1:${this.port}`;
  }

  get pid() {
    return this.#child?.pid;
  }

  readCode = (phone: string) => this.#codes.read(phone);

  /** Also restarts it after `kill`, on the same port and with the same data. */
  async start() {
    const flags = ['--port', String(this.port), '--host', '127.0.0.1', '--data', this.dataFolder];
    const child = spawn(process.execPath, [...runTypeScript('main.ts'), ...flags, ...this.#flags], {
      stdio: ['ignore', 'pipe', 'inherit'],
    });
    this.#child = child;
    this.port = await new Promise<number>((resolve, reject) => {
      child.once('exit', () => reject(new Error('The server did not start.')));
      createInterface({ input: child.stdout }).on('line', (line) => {
        const [, phone, code] = /^Sign-in code for (\S+): (\d+)$/.exec(line) ?? [];
        if (phone && code) this.#codes.add(phone, code);
        const port = /^Nuvaro is ready: \S+:(\d+)/.exec(line)?.[1];
        if (port) resolve(Number(port));
      });
    });
  }

  /** Kills the process without a warning, as a power failure would. */
  async kill() {
    const child = this.#child;
    if (!child || child.exitCode !== null || child.signalCode !== null) return;
    const gone = once(child, 'exit');
    child.kill('SIGKILL');
    await gone;
  }

  /** Also deletes the data. */
  async close() {
    await this.kill();
    rmSync(this.dataFolder, { recursive: true, force: true });
  }
}
