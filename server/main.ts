/*
 * Runs the server as a process, from the command line to the signal that ends it. The options are
 * read first, then the server is started; a failure of either step is printed and ends the process
 * with code 1. After that, SIGINT or SIGTERM closes the server before the process exits.
 */
import { readOptions, usage } from './options.ts';
import { type RunningServer, startServer } from './server.ts';

function giveUp(message: string): never {
  console.error(message);
  process.exit(1);
}

function explain(error: unknown, port: number): string {
  if (!(error instanceof Error)) return String(error);
  if ('code' in error && error.code === 'EADDRINUSE') {
    return `Port ${port} is in use. Choose another one: npm start -- --port ${port === 5000 ? 4000 : 5000}`;
  }
  if ('code' in error && error.code === 'SQLITE_FULL') {
    return 'The disk is full. No data are lost: make room, then start again.';
  }
  // An error without a code is told by its message alone. One with a code not handled above keeps
  // its stack, which shows where it came from.
  return 'code' in error ? String(error.stack) : error.message;
}

async function start(): Promise<RunningServer> {
  let options: ReturnType<typeof readOptions>;
  try {
    options = readOptions(process.argv.slice(2), process.env);
  } catch (error) {
    return giveUp(`${error instanceof Error ? error.message : error}\n\n${usage}`);
  }
  try {
    const server = await startServer(options);
    console.log(`Nuvaro is ready: ${options.page ?? `http://localhost:${server.port}`}`);
    if (server.phoneAddress && !options.page) {
      console.log(`On phones in this network: https://${server.phoneAddress}:${server.port}`);
      console.log('(Phones warn once, because this server made its certificate itself.)');
    }
    return server;
  } catch (error) {
    return giveUp(explain(error, options.port));
  }
}

const server = await start();
// Store changes are atomic, so a failed one leaves nothing behind and the server can go on.
process.on('uncaughtException', (error) => console.error('[server] fault', error));
let isStopping = false;
async function stop() {
  // A further signal must not close the server again while the first close is still awaited.
  if (isStopping) return;
  isStopping = true;
  await server.close();
  process.exit(0);
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, stop);
