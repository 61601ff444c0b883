// The server with restart on change, and the client with hot reload in front of it.
import { spawn } from 'node:child_process';
import { installPackages, root, run } from './ready.mjs';

installPackages();
run('npx', ['tsx', 'scripts/media/pack.ts']);
const page = 'http://localhost:4000';
const server = spawn('npx', ['tsx', 'watch', 'server/main.ts', '--port', '4100', '--page', page], {
  cwd: root,
  stdio: 'inherit',
});
const client = spawn('npx', ['vite'], { cwd: root, stdio: 'inherit' });
const stop = () => {
  server.kill();
  client.kill();
};
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stop);
client.on('exit', stop);
server.on('exit', stop);
