import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { readTrouble, type Trouble } from './trouble.ts';

export interface ServerOptions {
  port: number;
  /** Address to listen on; "0.0.0.0" accepts other devices. */
  host: string;
  /** Folder of the database, the keys and the uploaded files. */
  dataFolder: string;
  /** Origin of the page when another server serves it; null otherwise. */
  page: string | null;
  /** Disables the stand-ins for outside services: codes on the terminal, test payments. */
  isProduction: boolean;
  trouble?: Trouble;
}

export const usage = `Options (or the environment variable):
  --port <number>   port to listen on, default 4000        (NUVARO_PORT)
  --host <address>  address to listen on, default 0.0.0.0  (NUVARO_HOST)
  --data <folder>   where everything is kept, default data (NUVARO_DATA)
  --page <origin>   origin of a separately served page     (NUVARO_PAGE)
  --trouble <what>  slow or failing answers for a try, such as api=3000
                    or downloads=fail                     (NUVARO_TROUBLE)`;

function readOrigin(text: string): string {
  const url = URL.canParse(text) ? new URL(text) : null;
  if (!url?.protocol.startsWith('http'))
    throw new Error(`--page needs an origin like http://localhost:4000, not "${text}".`);
  return url.origin;
}

/** Flags override environment variables. Throws with a message for the terminal. */
export function readOptions(flags: string[], environment: NodeJS.ProcessEnv): ServerOptions {
  const { values } = parseArgs({
    args: flags,
    options: {
      port: { type: 'string' },
      host: { type: 'string' },
      data: { type: 'string' },
      page: { type: 'string' },
      trouble: { type: 'string' },
    },
  });
  const portText = values.port ?? environment.NUVARO_PORT ?? '4000';
  const port = Number(portText);
  if (!/^\d+$/.test(portText) || port > 65_535)
    throw new Error(`--port needs a number up to 65535, not "${portText}".`);
  const page = values.page ?? environment.NUVARO_PAGE;
  const trouble = values.trouble ?? environment.NUVARO_TROUBLE;
  return {
    port,
    host: values.host ?? environment.NUVARO_HOST ?? '0.0.0.0',
    dataFolder: resolve(values.data ?? environment.NUVARO_DATA ?? 'data'),
    page: page ? readOrigin(page) : null,
    isProduction: environment.NODE_ENV === 'production',
    trouble: trouble ? readTrouble(trouble) : undefined,
  };
}
