// Installs what is missing, builds when sources changed, then serves everything on one port.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
// Not `parseArgs` by name: older versions of Node lack it, and would fail before `ready.mjs` names the version needed.
import util from 'node:util';
import { buildClient, installPackages, root } from './ready.mjs';

/** Installing and building can take minutes, so this is told before. The server itself explains all other faults. */
async function refusePortInUse() {
  const text = { type: 'string' };
  const { values } = util.parseArgs({ strict: false, options: { port: text, host: text } });
  const port = Number(values.port ?? process.env.NUVARO_PORT ?? 4000);
  const host = values.host ?? process.env.NUVARO_HOST ?? '0.0.0.0';
  const probe = createServer();
  try {
    await once(probe.listen(port, host), 'listening');
  } catch (error) {
    if (error.code !== 'EADDRINUSE') return;
    console.error(
      `Port ${port} is in use. Choose another one: npm start -- --port ${port === 5000 ? 4000 : 5000}`,
    );
    process.exit(1);
  }
  probe.close();
}

await refusePortInUse();
await installPackages();
await buildClient();
const flags = ['--import', './server/runTypeScript.mjs', 'server/main.ts', ...process.argv.slice(2)];
const server = spawn(process.execPath, flags, { cwd: root, stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
// `code` is null when the server was killed by a signal.
server.on('exit', (code) => process.exit(code ?? 1));
