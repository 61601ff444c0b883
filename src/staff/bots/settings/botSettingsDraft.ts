import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { BotSettings } from '#rules/records/staffPeople.ts';

type NumberSetting = Exclude<keyof BotSettings, 'autoJoinEnabled'>;

/** The form's fields as typed. */
export type BotSettingsDraft = Record<NumberSetting, string> & { autoJoinEnabled: boolean };

/** Settings stored by earlier versions lack the points of fake rooms. */
type StoredSettings = Omit<BotSettings, 'fakeRoomWinXp' | 'fakeRoomLossXp'> & Partial<BotSettings>;

export const botSettingsDraftOf = (settings: StoredSettings): BotSettingsDraft => ({
  autoJoinEnabled: settings.autoJoinEnabled,
  joinAfterEmptySeconds: String(settings.joinAfterEmptySeconds),
  postGameStayMinSeconds: String(settings.postGameStayMinSeconds),
  postGameStayMaxSeconds: String(settings.postGameStayMaxSeconds),
  fakeRoomWinXp: String(settings.fakeRoomWinXp ?? botDefaults.fakeRoomWinXp),
  fakeRoomLossXp: String(settings.fakeRoomLossXp ?? botDefaults.fakeRoomLossXp),
});

const isWithin = (value: number, least: number, most: number) => value >= least && value <= most;
const isPoints = (value: number) => Number.isInteger(value) && isWithin(value, 0, 10_000);

const rules: [isValid: (settings: BotSettings) => boolean, refusal: string][] = [
  [
    ({ joinAfterEmptySeconds }) => isWithin(joinAfterEmptySeconds, 1, 600),
    'ثانیهٔ خالی بودن اتاق باید بین ۱ تا ۶۰۰ باشد',
  ],
  [
    ({ postGameStayMinSeconds }) => isWithin(postGameStayMinSeconds, 0, 600),
    'حداقل ثانیهٔ ماندن بعد از بازی باید بین ۰ تا ۶۰۰ باشد',
  ],
  [
    ({ postGameStayMaxSeconds }) => isWithin(postGameStayMaxSeconds, 0, 600),
    'حداکثر ثانیهٔ ماندن بعد از بازی باید بین ۰ تا ۶۰۰ باشد',
  ],
  [
    ({ postGameStayMaxSeconds, postGameStayMinSeconds }) => postGameStayMaxSeconds >= postGameStayMinSeconds,
    'حداکثر ماندن باید بزرگ‌تر یا مساوی حداقل باشد',
  ],
  [({ fakeRoomWinXp }) => isPoints(fakeRoomWinXp), 'امتیاز برنده اتاق فیک باید بین ۰ تا ۱۰۰۰۰ باشد'],
  [({ fakeRoomLossXp }) => isPoints(fakeRoomLossXp), 'امتیاز بازنده اتاق فیک باید بین ۰ تا ۱۰۰۰۰ باشد'],
];

/** The settings in whole numbers, or what is wrong with the first invalid field. */
export function readBotSettings(draft: BotSettingsDraft): BotSettings | string {
  const numbersOf = (read: (text: string) => number) => ({
    joinAfterEmptySeconds: read(draft.joinAfterEmptySeconds),
    postGameStayMinSeconds: read(draft.postGameStayMinSeconds),
    postGameStayMaxSeconds: read(draft.postGameStayMaxSeconds),
    fakeRoomWinXp: read(draft.fakeRoomWinXp),
    fakeRoomLossXp: read(draft.fakeRoomLossXp),
  });
  const { autoJoinEnabled } = draft;
  const typed = { autoJoinEnabled, ...numbersOf(Number) };
  const refusal = rules.find(([isValid]) => !isValid(typed))?.[1];
  return refusal ?? { autoJoinEnabled, ...numbersOf((text) => Math.round(Number(text))) };
}
