// Threads don't inherit the way in which the server's own thread reads TypeScript.
import { register } from 'node:module';

register('./typeScriptLoader.mjs', import.meta.url);
await import('./thread.ts');
