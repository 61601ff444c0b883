import type { Random } from '#rules/random.ts';
import type { Account, Player } from './people.ts';
import type { Pictures } from './pictures.ts';
import type { Rows } from './rows.ts';

export interface PlayedGame {
  id: string;
  slug: string;
  minPlayers: number;
  maxPlayers: number;
  points: number;
}

/** What the server has reached at some time of the year. */
export interface Year {
  rows: Rows;
  random: Random;
  pictures: Pictures;
  /** When the server was stopped, like all times here in milliseconds since the epoch. */
  end: number;
  games: PlayedGame[];
  support: Account;
  bots: Player[];
  /** Who comes every day. Players who stay away lose their place to new ones; the first are there from the first day on. */
  regulars: Player[];
  registered: number;
  visits: number;
  /** Who has written to support last. */
  waiting: Player | null;
}

export const hourMs = 3_600_000;
export const dayMs = 24 * hourMs;

export const below = ({ random }: Pick<Year, 'random'>, limit: number) => Math.floor(random() * limit);

export function choose<Value>(year: Pick<Year, 'random'>, values: readonly Value[]): Value {
  const value = values[below(year, values.length)];
  if (value === undefined) throw new Error('Nothing to choose from.');
  return value;
}
