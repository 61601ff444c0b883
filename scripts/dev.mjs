// Development mode: the server, restarted on change, behind a Vite server with hot reload.
import { spawn } from 'node:child_process';
import { installPackages, root, run } from './ready.mjs';

await installPackages();
await run(process.execPath, ['--import', 'tsx', 'scripts/media/pack.ts']);
// Vite serves the page and proxies everything else to the server; other flags are passed to the server.
const fixed = ['--port', '4100', '--host', '127.0.0.1', '--page', 'http://localhost:4000'];
const watched = ['--watch', '--import', './server/runTypeScript.mjs', 'server/main.ts'];
const server = spawn(process.execPath, [...watched, ...process.argv.slice(2), ...fixed], {
  cwd: root,
  stdio: 'inherit',
});
const client = spawn(process.execPath, ['node_modules/vite/bin/vite.js'], { cwd: root, stdio: 'inherit' });
const stop = () => {
  server.kill();
  client.kill();
};
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
client.on('exit', stop);
server.on('exit', stop);
