/*
 * Turns a room's stored settings into a form draft and back, and checks and describes the values.
 * The game's declared settings drive all of it: readDraft picks a value for each, refuseSetting
 * judges the edited ones, and settingsOf joins them with the privacy flag again. Nothing here
 * keeps state.
 */
import type { GameSetting } from '#board-kit/gameLobby.ts';
import { findGame } from '#features/game/games.ts';
import { booleanSetting, numberSetting, type RoomRecord, type RoomSettings } from '#rules/records/room.ts';
import { faNumberFormat } from '#ui/text/format.ts';

/** Values of the settings form. */
export interface SettingsDraft {
  name: string;
  privateRoom: boolean;
  /** The game's own settings, by key. */
  values: Record<string, number | boolean>;
}

/**
 * An unknown game counts as one without settings.
 */
export const gameSettingsOf = (gameSlug: string): readonly GameSetting[] =>
  findGame(gameSlug)?.settings ?? [];

function readSetting(settings: RoomSettings, setting: GameSetting): number | boolean {
  switch (setting.kind) {
    case 'number':
      return numberSetting(settings, setting.key, setting.initial);
    case 'switch':
      return booleanSetting(settings, setting.key, false);
    // Ignores what the room has stored, so the next save writes the game's value.
    case 'fixed':
      return setting.value;
  }
}

/** What is wrong with the value; null when the server takes it. */
export function refuseSetting(setting: GameSetting, value: number | boolean | undefined): string | null {
  if (setting.kind !== 'number') return null;
  const { min, max } = setting;
  // Both limits are allowed: with 1 to 5, the values 1 and 5 pass, but 0, 6 and 2.5 do not.
  // isInteger converts nothing, so undefined, NaN and booleans are refused too.
  if (Number.isInteger(value) && Number(value) >= min && Number(value) <= max) return null;
  return `عدد صحیح بین ${faNumberFormat.format(min)} تا ${faNumberFormat.format(max)} وارد کنید`;
}

/**
 * Takes only the keys that the game declares; other stored keys are missing from the draft and
 * therefore from the next save.
 */
export const readDraft = ({ game, isLocked, name, settings }: RoomRecord): SettingsDraft => ({
  name,
  privateRoom: booleanSetting(settings, 'privateRoom', isLocked),
  values: Object.fromEntries(
    gameSettingsOf(game.slug).map((setting) => [setting.key, readSetting(settings, setting)]),
  ),
});

/** Complete settings for the server, which replaces the old ones. */
export const settingsOf = ({ privateRoom, values }: SettingsDraft): RoomSettings => ({
  ...values,
  privateRoom,
});

/** Text for members who cannot change the settings. */
export function describeRoomSettings(gameSlug: string, settings: RoomSettings): string {
  // Only switches have words; the empty array makes other kinds vanish from the list.
  const inWords = gameSettingsOf(gameSlug).flatMap((setting) =>
    setting.kind === 'switch' ? setting.summary[settings[setting.key] === true ? 'on' : 'off'] : [],
  );
  if (inWords.length > 0) return inWords.join(' · ');
  // Reached when the game has no switch: { rounds: 3, privateRoom: true } becomes "rounds: 3".
  const shown = Object.entries(settings).filter(([key]) => key !== 'privateRoom');
  return shown.map(([key, value]) => `${key}: ${value}`).join(' · ') || 'Default settings';
}
