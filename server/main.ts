import { networkInterfaces } from 'node:os';
import { readOptions, type ServerOptions, usage } from './options.ts';
import { startServer } from './server.ts';

function optionsOrExit(): ServerOptions {
  try {
    return readOptions(process.argv.slice(2), process.env);
  } catch (error) {
    console.error(`${error instanceof Error ? error.message : error}\n\n${usage}`);
    process.exit(2);
  }
}

/** The address by which other devices of the local network reach this machine. */
function networkAddress(): string | undefined {
  const addresses = Object.values(networkInterfaces()).flatMap((found) => found ?? []);
  return addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address;
}

const options = optionsOrExit();
const server = await startServer(options);
console.log(`Nuvaro is ready: ${options.page ?? `http://localhost:${server.port}`}`);
const phoneAddress = options.host === '0.0.0.0' && networkAddress();
if (phoneAddress) console.log(`On phones in this network: http://${phoneAddress}:${server.port}`);

let isStopping = false;
async function stop() {
  if (isStopping) return;
  isStopping = true;
  await server.close();
  process.exit(0);
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, stop);
