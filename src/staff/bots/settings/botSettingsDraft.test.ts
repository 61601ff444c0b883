import { expect, test } from 'vitest';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import { type BotSettingsDraft, botSettingsDraftOf, readBotSettings } from './botSettingsDraft.ts';

const { fakeRoomWinXp: _win, fakeRoomLossXp: _loss, ...early } = botDefaults;

test.each<[Partial<BotSettingsDraft>, object | RegExp]>([
  [{}, botDefaults],
  [
    { joinAfterEmptySeconds: '1.4', fakeRoomLossXp: '' },
    { ...botDefaults, joinAfterEmptySeconds: 1 },
  ],
  [{ joinAfterEmptySeconds: '0.6' }, /خالی بودن/],
  [{ joinAfterEmptySeconds: '601' }, /خالی بودن/],
  [{ joinAfterEmptySeconds: 'x' }, /خالی بودن/],
  [{ postGameStayMinSeconds: '-1' }, /^حداقل ثانیه/],
  [{ postGameStayMaxSeconds: '601' }, /^حداکثر ثانیه/],
  // Compared as typed: rounded, they would pass.
  [{ postGameStayMinSeconds: '2.6', postGameStayMaxSeconds: '2.5' }, /^حداکثر ماندن/],
  [{ fakeRoomWinXp: '1.5' }, /برنده/],
  [{ fakeRoomLossXp: '10001' }, /بازنده/],
])('the change %j gives %s', (change, result) => {
  const settings = readBotSettings({ ...botSettingsDraftOf(early), ...change });
  if (result instanceof RegExp) expect(settings).toMatch(result);
  else expect(settings).toEqual(result);
});
