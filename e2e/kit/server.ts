import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { runTypeScript } from '#server/serverProcess.ts';

const root = fileURLToPath(new URL('../..', import.meta.url));
const startLimitMs = 60_000;

/** The game server in its own process, on a free port and with its own data folder. */
export class TestServer {
  readonly dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-e2e-'));
  port = 0;
  #process: ChildProcess | null = null;
  #output = '';
  #readPosition = 0;

  static async start(): Promise<TestServer> {
    const server = new TestServer();
    await server.start();
    return server;
  }

  get address() {
    return `http://localhost:${this.port}`;
  }

  /** Also restarts it after `kill`, on the same port and with the same data. */
  async start() {
    const flags = ['--port', String(this.port), '--host', '127.0.0.1', '--data', this.dataFolder];
    const started = spawn(process.execPath, [...runTypeScript('main.ts'), ...flags], {
      cwd: root,
      stdio: ['ignore', 'pipe', 'pipe'],
    });
    this.#process = started;
    const collect = (text: Buffer) => {
      this.#output += text.toString();
    };
    started.stdout.on('data', collect);
    started.stderr.on('data', collect);
    const [, port] = await this.waitForOutput(/is ready: http:\/\/localhost:(\d+)/, startLimitMs);
    this.port = Number(port);
  }

  /** The latest code that the server has printed for this phone number. */
  async readCode(phone: string): Promise<string> {
    const national = phone.replace(/^0/, '');
    const [, code = ''] = await this.waitForOutput(new RegExp(`code for \\S*${national}: (\\d{6})`));
    return code;
  }

  /** Waits for output that no earlier call has returned. */
  async waitForOutput(pattern: RegExp, limitMs = 10_000): Promise<RegExpMatchArray> {
    const end = Date.now() + limitMs;
    while (Date.now() < end) {
      const found = this.#output.slice(this.#readPosition).match(pattern);
      if (found) {
        this.#readPosition += (found.index ?? 0) + found[0].length;
        return found;
      }
      if (this.#process?.exitCode) break;
      await new Promise((resolve) => setTimeout(resolve, 25));
    }
    throw new Error(`The server never printed ${pattern}. It said:\n${this.#output}`);
  }

  /** Kills the process without a warning, as a power failure would. */
  async kill() {
    const running = this.#process;
    this.#process = null;
    if (!running || running.exitCode !== null || running.signalCode !== null) return;
    const exited = new Promise((resolve) => running.once('exit', resolve));
    running.kill('SIGKILL');
    await exited;
  }

  async close() {
    await this.kill();
    rmSync(this.dataFolder, { recursive: true, force: true });
  }
}
