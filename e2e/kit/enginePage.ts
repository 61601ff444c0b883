import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Reachable, TestPlayer } from '#server/testPlayer.ts';
import { storeSession } from './player.ts';

/** A page in the engine of Safari or Firefox, as large as a phone. */
export interface EnginePage {
  goto(url: string): Promise<void>;
  /** As in Playwright: runs in the page, and waits for a promise. */
  evaluate<Result, Argument>(
    run: (argument: Argument) => Result | Promise<Result>,
    argument: Argument,
  ): Promise<Result>;
  /** Presses at the first point and moves over the others, which are CSS pixels of the page. */
  press(...points: [x: number, y: number][]): Promise<void>;
  screenshot(path: string): Promise<void>;
  /** What the page has written to the console until now. */
  readConsole(): string;
  close(): Promise<void>;
}

export const phoneSize = { width: 390, height: 844 };

/** esbuild wraps functions in a call of `__name`, which does not exist in the page. */
export const inPage = (run: (argument: never) => unknown) =>
  `(argument) => { const __name = (named) => named; return (${run})(argument); }`;

/** The steps of a press, as both drivers know them. */
export function pressSteps(points: [x: number, y: number][]) {
  const [start, ...way] = points.map(([x, y], index) => ({
    type: 'pointerMove' as const,
    duration: index ? 60 : 0,
    x: Math.round(x),
    y: Math.round(y),
  }));
  const [down, up] = [{ type: 'pointerDown', button: 0 } as const, { type: 'pointerUp', button: 0 } as const];
  return start ? [start, down, ...way, up] : [];
}

/** An invisible screen, which says by its number that it is ready. */
export async function startScreen(): Promise<{ program: ChildProcess; display: string }> {
  const flags = ['-displayfd', '3', '-screen', '0', '1000x2000x24', '-nolisten', 'tcp'];
  const program = spawn('Xvfb', flags, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  const [number] = await once(program.stdio[3]!, 'data');
  return { program, display: `:${String(number).trim()}` };
}

export async function stop(program: ChildProcess) {
  if (program.exitCode !== null || program.signalCode !== null) return;
  const gone = once(program, 'exit');
  program.kill();
  await gone;
}

/** Opens the app with the player's device key and session. */
export async function enterAs(
  page: EnginePage,
  server: Pick<Reachable, 'url'>,
  player: TestPlayer,
  path: string,
) {
  // A page of the same address that does not start the app.
  await page.goto(`${server.url}/robots.txt`);
  await storeSession(page, player);
  await page.goto(server.url + path);
}
