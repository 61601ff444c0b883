import { parseArgs } from 'node:util';
import { findDataFolder } from './options.ts';

/** Runs a command with one argument and the option `--data`, and prints what `work` returns, or its error in one line. */
export async function runCommand(
  usage: string,
  work: (argument: string, dataFolder: string) => string | Promise<string>,
) {
  try {
    const { positionals, values } = parseArgs({
      allowPositionals: true,
      options: { data: { type: 'string' } },
    });
    const [argument] = positionals;
    if (!argument) throw new Error(`Usage: ${usage}`);
    console.log(await work(argument, findDataFolder(values.data, process.env)));
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    process.exit(1);
  }
}
