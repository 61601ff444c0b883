/*
 * Drives a desktop Firefox as a touch phone over WebDriver BiDi and gives it the same page
 * interface as other engines. Firefox gets a temporary profile and its own X display, prints the
 * address of its socket, and takes every command over that one WebSocket. Replies are matched to
 * commands by number, while console entries arrive unasked and pile up in one string. The session
 * must exist before the page is created, and closing undoes the steps in reverse.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import WebSocket from 'ws';
import { type EnginePage, inPage, phoneSize, pressSteps, startScreen, stop } from './enginePage.ts';

/**
 * Replies carry `id`, with `result` or, on an error, `message`; events carry `method` and `params`
 * instead.
 */
interface Answer {
  id?: number;
  type: 'success' | 'error' | 'event';
  message?: string;
  method?: string;
  result: unknown;
  params: { level: string; text: string | null };
}

/**
 * A script that throws still counts as a successful command, so the exception shows only in this
 * inner type.
 */
interface Evaluated {
  type: 'success' | 'exception';
  result: { value?: string };
  exceptionDetails?: { text: string };
}

/** Touch events, and scrollbars that lie over the page. */
const phoneTraits = `user_pref("dom.w3c_touch_events.enabled", 1);
user_pref("dom.w3c_touch_events.legacy_apis.enabled", true);
user_pref("ui.useOverlayScrollbars", 1);`;

/** Opens a page in Firefox, from the packages firefox-esr and xvfb. */
export async function openFirefox({ width, height } = phoneSize): Promise<EnginePage> {
  const folder = await mkdtemp(join(tmpdir(), 'nuvaro-firefox-'));
  // Firefox has no WebGL without a screen.
  const screen = await startScreen();
  await writeFile(join(folder, 'user.js'), phoneTraits);
  const program = spawn('firefox-esr', ['--no-remote', '--profile', folder, '--remote-debugging-port', '0'], {
    env: { ...process.env, DISPLAY: screen.display },
    stdio: ['ignore', 'ignore', 'pipe'],
  });
  // Port 0 lets the system choose, so the real address is known only from stderr. An exit before
  // that line rejects; a later one changes nothing, as the promise is settled. The reader stays
  // attached, which keeps the pipe from filling up.
  const address = await new Promise<string>((resolve, reject) => {
    program.once('exit', () => reject(new Error('Firefox did not start.')));
    createInterface({ input: program.stderr }).on('line', (line) => {
      const found = /WebDriver BiDi listening on (\S+)/.exec(line)?.[1];
      if (found) resolve(found);
    });
  });
  const socket = new WebSocket(`${address}/session`);
  await once(socket, 'open');

  let output = '';
  let count = 0;
  const waiting = new Map<number, (answer: Answer) => void>();
  socket.on('message', (data) => {
    const answer: Answer = JSON.parse(String(data));
    if (answer.method === 'log.entryAdded') output += `${answer.params.level}: ${answer.params.text}\n`;
    // Events have no `id` and wake nobody.
    if (answer.id !== undefined) waiting.get(answer.id)?.(answer);
  });

  async function ask<Result>(method: string, params: object): Promise<Result> {
    const id = ++count;
    // Registered before sending, so the reply always finds its resolver.
    const answering = new Promise<Answer>((resolve) => waiting.set(id, resolve));
    socket.send(JSON.stringify({ id, method, params }));
    const answer = await answering;
    waiting.delete(id);
    if (answer.type === 'error') throw new Error(`${method}: ${answer.message}`);
    return answer.result as Result;
  }

  await ask('session.new', { capabilities: {} });
  // Subscribed before the tab exists, so that its first console entries are kept too.
  await ask('session.subscribe', { events: ['log.entryAdded'] });
  const { context } = await ask<{ context: string }>('browsingContext.create', { type: 'tab' });
  await ask('browsingContext.setViewport', { context, viewport: { width, height }, devicePixelRatio: 2 });

  return {
    async goto(url) {
      await ask('browsingContext.navigate', { context, url, wait: 'complete' });
    },
    async evaluate(run, argument) {
      // Argument and result travel as JSON text, which spares translating BiDi's typed values. An
      // undefined argument becomes null, since JSON has no undefined.
      const { result, exceptionDetails } = await ask<Evaluated>('script.callFunction', {
        functionDeclaration: `async (text) => JSON.stringify(await (${inPage(run)})(JSON.parse(text)))`,
        arguments: [{ type: 'string', value: JSON.stringify(argument ?? null) }],
        target: { context },
        awaitPromise: true,
      });
      if (exceptionDetails) throw new Error(exceptionDetails.text);
      // A function that returns nothing yields no `value`, and undefined is passed on unparsed.
      return result.value && JSON.parse(result.value);
    },
    async press(...points) {
      const parameters = { pointerType: 'touch' };
      const finger = { type: 'pointer', id: 'finger', parameters, actions: pressSteps(points) };
      await ask('input.performActions', { context, actions: [finger] });
    },
    async screenshot(path) {
      const { data } = await ask<{ data: string }>('browsingContext.captureScreenshot', { context });
      await writeFile(path, Buffer.from(data, 'base64'));
    },
    readConsole: () => output,
    async close() {
      socket.close();
      // Firefox goes before the display it draws on, and the profile is deleted only once nothing
      // writes to it.
      await stop(program);
      await stop(screen.program);
      await rm(folder, { recursive: true, force: true });
    },
  };
}
