// Installs what is missing, builds when sources changed, then serves everything on one port.
import { spawn } from 'node:child_process';
import { buildClient, installPackages, root } from './ready.mjs';

installPackages();
buildClient();
const flags = ['--import', './server/runTypeScript.mjs', 'server/main.ts', ...process.argv.slice(2)];
const server = spawn(process.execPath, flags, { cwd: root, stdio: 'inherit' });
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
// `code` is null when the server was killed by a signal.
server.on('exit', (code) => process.exit(code ?? 1));
