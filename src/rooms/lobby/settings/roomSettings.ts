import {
  booleanSetting,
  numberSetting,
  type RoomRecord,
  type RoomSettings,
} from '#runtime/rules/records/room.ts';

/** What the owner sees in the form. */
export interface SettingsDraft {
  name: string;
  rounds: number;
  privateRoom: boolean;
  fallingTiles: boolean;
}

export const readDraft = ({ isLocked, name, settings }: RoomRecord): SettingsDraft => ({
  name,
  rounds: numberSetting(settings, 'rounds', 3),
  privateRoom: booleanSetting(settings, 'privateRoom', isLocked),
  fallingTiles: booleanSetting(settings, 'fallingTiles', false),
});

/** The whole settings of a game: those that are not named are gone. */
export function settingsOf(
  gameSlug: string,
  { fallingTiles, privateRoom, rounds }: SettingsDraft,
): RoomSettings {
  if (gameSlug === 'tic_tac_toe') return { rounds, boardSize: 3, privateRoom };
  return gameSlug === 'color_floor' ? { privateRoom, fallingTiles } : { privateRoom };
}

export function describeRoomSettings(settings: RoomSettings): string {
  const shown = Object.entries(settings).filter(([key]) => key !== 'privateRoom');
  return shown.map(([key, value]) => `${key}: ${value}`).join(' · ') || 'Default settings';
}
