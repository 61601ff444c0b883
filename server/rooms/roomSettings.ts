/*
 * Checks the settings and names that clients send for rooms, and gives a game's default settings.
 * The readers either return a usable value or throw a Refusal whose message is meant for the
 * player.
 */
import { z } from 'zod';
import { getGameDefinition } from '#rules/catalogue.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import { findGameModule } from '../games/modules.ts';
import { checkInput, Refusal } from '../refusal.ts';

const privateRoom = z.boolean('privateRoom must be a boolean').default(false);
/** Settings that every game's rooms have, with those of the game itself. */
const shapeOf = (slug: string): z.ZodType<RoomSettings> =>
  z.strictObject({ ...findGameModule(slug)?.settings, privateRoom }, 'Unsupported game settings');

export function readSettings(slug: string, settings: unknown): RoomSettings {
  // Null and arrays have the type 'object' as well, so they are ruled out by name.
  if (typeof settings !== 'object' || settings === null || Array.isArray(settings)) {
    throw new Refusal('settings must be an object');
  }
  return checkInput(shapeOf(slug), settings);
}

/**
 * An empty object is filled up by the defaults in the shape, for instance privateRoom with false.
 * A game setting without a default would be refused here.
 */
export const defaultSettings = (slug: string): RoomSettings => readSettings(slug, {});

const longestName = 128;

export function readRoomName(name: unknown): string {
  const text = typeof name === 'string' ? name.trim() : '';
  if (!text) throw new Refusal('Name must be at least 1 character');
  // Measured after trimming, so spaces around a name of 128 characters do no harm.
  if (text.length > longestName) throw new Refusal(`Name must be at most ${longestName} characters`);
  return text;
}

/** Whether the game has fixed teams, which sit on even and odd seats. */
export const hasTeams = (slug: string) => getGameDefinition(slug)?.teamSize != null;
