/*
 * Drives a WebKitGTK window through the WebDriver protocol and offers it as an EnginePage.
 * openWebKit starts a virtual screen and the driver on a free port, then asks the driver for a
 * session, which launches the window program. The returned methods each send requests within that
 * session, and close takes everything down again.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type EnginePage, inPage, phoneSize, pressSteps, startScreen, stop } from './enginePage.ts';

const windowProgram = fileURLToPath(new URL('webkit_window.py', import.meta.url));

async function findFreePort(): Promise<number> {
  // Port 0 lets the system choose. The address has to be read before close, after which it is
  // null.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const address = server.address();
  server.close();
  if (!address || typeof address === 'string') throw new Error('No free port');
  return address.port;
}

/** Opens a page in Safari's engine, from the packages webkit2gtk-driver, gir1.2-webkit2-4.1 and xvfb. */
export async function openWebKit({ width, height } = phoneSize): Promise<EnginePage> {
  const folder = await mkdtemp(join(tmpdir(), 'nuvaro-webkit-'));
  const [port, screen] = await Promise.all([findFreePort(), startScreen()]);
  // Without stdbuf the engine keeps its console back until it ends.
  const driver = spawn('stdbuf', ['-oL', 'WebKitWebDriver', `--port=${port}`], {
    env: { ...process.env, DISPLAY: screen.display, GDK_SCALE: '2' },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  // Collects both streams for readConsole; reading them also keeps the driver from blocking on a
  // full pipe.
  let output = '';
  for (const stream of [driver.stdout, driver.stderr]) {
    stream.on('data', (text) => {
      output += text;
    });
  }

  // WebDriver wraps each answer in "value", which on failure holds the error's name and message
  // instead.
  async function ask<Value>(method: string, path: string, body?: object): Promise<Value> {
    const address = `http://127.0.0.1:${port}/session${path}`;
    const response = await fetch(address, { method, body: body && JSON.stringify(body) });
    const { value } = await response.json();
    if (!response.ok) throw new Error(`${value.error}: ${value.message}`);
    return value;
  }

  // Retries after any error, 100 ms apart. Starting with 50 tries left makes up to 51 attempts,
  // and the last error is passed on.
  async function openWindow(triesLeft: number): Promise<string> {
    const args = [windowProgram, String(width), String(height), folder];
    const browserOptions = { 'webkitgtk:browserOptions': { binary: '/usr/bin/python3', args } };
    try {
      const capabilities = { alwaysMatch: browserOptions };
      const { sessionId } = await ask<{ sessionId: string }>('POST', '', { capabilities });
      return `/${sessionId}`;
    } catch (error) {
      // The driver listens a moment after its start.
      if (triesLeft === 0) throw error;
      await wait(100);
      return openWindow(triesLeft - 1);
    }
  }
  const session = await openWindow(50);

  return {
    goto: (url) => ask('POST', `${session}/url`, { url }),
    // The function travels as source text, so it can use its one argument but no variables from
    // around it.
    evaluate: (run, argument) =>
      ask('POST', `${session}/execute/sync`, {
        script: `return (${inPage(run)})(arguments[0]);`,
        args: [argument ?? null],
      }),
    async press(...points) {
      const finger = { type: 'pointer', id: 'finger', actions: pressSteps(points) };
      await ask('POST', `${session}/actions`, { actions: [finger] });
    },
    async screenshot(path) {
      await writeFile(path, Buffer.from(await ask<string>('GET', `${session}/screenshot`), 'base64'));
    },
    // Drops the lines in which the audio libraries complain.
    readConsole: () => output.replace(/^AL(SA)? lib.*\n/gm, ''),
    // A failed session request is ignored so that the processes still stop. The driver goes before
    // the screen it draws on, and the folder last, as the window program was given it.
    async close() {
      await ask('DELETE', session).catch(() => undefined);
      await stop(driver);
      await stop(screen.program);
      await rm(folder, { recursive: true, force: true });
    },
  };
}
