/*
 * Reads the playing settings from the store's record 'play', and gives built-in defaults as long
 * as none is stored.
 */
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { PlaySettings } from '../store/rooms.ts';
import type { Store } from '../store.ts';

const freshSettings: PlaySettings = { id: 'play', freeDailyGameLimit: 10, bots: botDefaults };

/** Settings about playing that staff can change. */
export const readPlaySettings = (store: Store): Readonly<PlaySettings> =>
  store.playSettings.get('play') ?? freshSettings;
