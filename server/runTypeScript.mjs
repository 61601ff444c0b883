// For processes and threads of the server: node --import ./server/runTypeScript.mjs server/main.ts
import { register } from 'node:module';

process.setSourceMapsEnabled(true);
register('./typeScriptLoader.mjs', import.meta.url);
