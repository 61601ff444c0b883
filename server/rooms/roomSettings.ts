import { z } from 'zod';
import { getGameDefinition } from '#runtime/rules/catalogue.ts';
import { type RoomSettings, ticTacToeBoardSizes } from '#runtime/rules/records/room.ts';
import { checkInput, Refusal } from '../refusal.ts';

const privateRoom = z.boolean('privateRoom must be a boolean').default(false);
const roundsText = 'rounds must be between 1 and 10';

const ownShapes: Record<string, z.ZodType<RoomSettings>> = {
  tic_tac_toe: z.strictObject(
    {
      rounds: z.int(roundsText).min(1, roundsText).max(10, roundsText).default(3),
      boardSize: z
        .number('boardSize must be 3')
        .refine((size) => ticTacToeBoardSizes.includes(size), 'boardSize must be 3')
        .default(3),
      privateRoom,
    },
    'Unsupported game settings',
  ),
  color_floor: z.strictObject(
    { privateRoom, fallingTiles: z.boolean('Unsupported game settings').default(false) },
    'Unsupported game settings',
  ),
};
const plainShape: z.ZodType<RoomSettings> = z.strictObject({ privateRoom }, 'Unsupported game settings');

export function readSettings(slug: string, settings: unknown): RoomSettings {
  if (typeof settings !== 'object' || settings === null || Array.isArray(settings)) {
    throw new Refusal('settings must be an object');
  }
  return checkInput(ownShapes[slug] ?? plainShape, settings);
}

export const defaultSettings = (slug: string): RoomSettings => readSettings(slug, {});

const longestName = 128;

export function readRoomName(name: unknown): string {
  const text = typeof name === 'string' ? name.trim() : '';
  if (!text) throw new Refusal('Name must be at least 1 character');
  if (text.length > longestName) throw new Refusal(`Name must be at most ${longestName} characters`);
  return text;
}

/** Teams of a game that has fixed ones sit on even and odd seats. */
export const hasTeams = (slug: string) => getGameDefinition(slug)?.teamSize != null;
