// Installs what is missing, builds when sources changed, then serves everything on one port.
import { spawn } from 'node:child_process';
import { buildClient, installPackages, root } from './ready.mjs';

installPackages();
buildClient();
const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...process.argv.slice(2)], {
  cwd: root,
  stdio: 'inherit',
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));
server.on('exit', (code) => process.exit(code ?? 0));
