// Starts a server that looks as if it had run for weeks, for building and testing the staff panels: 20,000 players,
// 500 bots, 120,000 messages, rooms, reports, orders, visits and files. It is ready in a few seconds:
//   node --import ./server/runTypeScript.mjs server/bench/crowd.ts
// For a page with hot reload add --port 4100 --page http://localhost:4000, and run npx vite beside it.
// Sign in as 09120000001 (administrator), 09120000002 (observer) or 09120000003 (player); the codes appear here.
// The data are deleted at the end, unless --data names a folder for them, which must be new or of an earlier run.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { readOptions } from '../options.ts';
import { startServer } from '../server.ts';
import { addCrowdFiles } from './crowdFiles.ts';
import { crowdSizes, fillCrowd, openCrowdRooms } from './crowdRecords.ts';

const flags = process.argv.slice(2);
const isKept = flags.some((flag) => flag.startsWith('--data'));
const dataFolder = isKept ? null : mkdtempSync(join(tmpdir(), 'nuvaro-crowd-'));
const server = await startServer(readOptions(dataFolder ? [...flags, '--data', dataFolder] : flags, {}));
const { store } = server.context;
if (store.users.size < crowdSizes.players) {
  if (store.users.count('role', 'normal') > 0) {
    console.error('This folder belongs to real players.');
    process.exit(1);
  }
  fillCrowd(server.context);
  await addCrowdFiles(server.context);
}
openCrowdRooms(server.context);
console.log(`Nuvaro is ready: http://localhost:${server.port}`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    await server.close();
    if (dataFolder) rmSync(dataFolder, { recursive: true });
    process.exit(0);
  });
}
