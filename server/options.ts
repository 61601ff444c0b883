import { isIP } from 'node:net';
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
  /** Sign-in codes that one address may request in an hour; 1000 by default. */
  codesPerHour?: number;
  /** REST calls that one user may make a second, for long; 20 by default. */
  callsPerSecond?: number;
  /** Addresses of proxies on other machines, whose "X-Forwarded-For" is trusted. */
  proxies?: string[];
  trouble?: Trouble;
}

/** Mobile carriers put thousands of people behind one address. */
export const defaultCodesPerHour = 1000;

export const defaultCallsPerSecond = 20;

export const usage = `Options (or the environment variable):
  --port <number>   port to listen on, default 4000        (NUVARO_PORT)
  --host <address>  address to listen on, default 0.0.0.0  (NUVARO_HOST)
  --data <folder>   where everything is kept, default data (NUVARO_DATA)
  --page <origin>   origin of a separately served page     (NUVARO_PAGE)
  --codes <number>  sign-in codes an hour for one address, default 1000; for
                    more than this in total staff are warned (NUVARO_CODES)
  --calls <number>  calls a second for one user, default 20  (NUVARO_CALLS)
  --proxy <address> proxy on another machine that passes requests on; several
                    are separated by commas              (NUVARO_PROXY)
  --trouble <what>  slow or failing answers for a try, such as api=3000
                    or downloads=fail                     (NUVARO_TROUBLE)`;

function readOrigin(text: string): string {
  const url = URL.canParse(text) ? new URL(text) : null;
  if (!url?.protocol.startsWith('http'))
    throw new Error(`--page needs an origin like http://localhost:4000, not "${text}".`);
  return url.origin;
}

function readAmount(flag: string, text: string | undefined, fallback: number): number {
  if (text === undefined) return fallback;
  if (!/^[1-9]\d*$/.test(text)) throw new Error(`${flag} needs a number above 0, not "${text}".`);
  return Number(text);
}

export const findDataFolder = (named: string | undefined, environment: NodeJS.ProcessEnv) =>
  resolve(named ?? environment.NUVARO_DATA ?? 'data');

/** Flags override environment variables. Throws with a message for the terminal. */
export function readOptions(flags: string[], environment: NodeJS.ProcessEnv): ServerOptions {
  const { values } = parseArgs({
    args: flags,
    options: {
      port: { type: 'string' },
      host: { type: 'string' },
      data: { type: 'string' },
      page: { type: 'string' },
      codes: { type: 'string' },
      calls: { type: 'string' },
      proxy: { type: 'string' },
      trouble: { type: 'string' },
    },
  });
  const portText = values.port ?? environment.NUVARO_PORT ?? '4000';
  const port = Number(portText);
  if (!/^\d+$/.test(portText) || port > 65_535)
    throw new Error(`--port needs a number up to 65535, not "${portText}".`);
  const proxies = (values.proxy ?? environment.NUVARO_PROXY ?? '').split(',').filter(Boolean);
  const unknown = proxies.find((address) => !isIP(address));
  if (unknown) throw new Error(`--proxy needs IP addresses, not "${unknown}".`);
  const page = values.page ?? environment.NUVARO_PAGE;
  const trouble = values.trouble ?? environment.NUVARO_TROUBLE;
  return {
    port,
    host: values.host ?? environment.NUVARO_HOST ?? '0.0.0.0',
    dataFolder: findDataFolder(values.data, environment),
    page: page ? readOrigin(page) : null,
    isProduction: environment.NODE_ENV === 'production',
    codesPerHour: readAmount('--codes', values.codes ?? environment.NUVARO_CODES, defaultCodesPerHour),
    callsPerSecond: readAmount('--calls', values.calls ?? environment.NUVARO_CALLS, defaultCallsPerSecond),
    proxies,
    trouble: trouble ? readTrouble(trouble) : undefined,
  };
}
