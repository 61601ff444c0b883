/*
 * Checks how readServerGates turns server settings and a dismissed version into the update,
 * lockdown and announcement gates.
 */
import { expect, it } from 'vitest';
import { maintenanceMessage } from '#rules/administrativeDefaults.ts';
import { readServerGates } from './serverGates.ts';

const settings = {
  version: '2.0.16',
  changelog: [],
  softUpdateEnabled: false,
  lockdown: { enabled: false, message: 'بسته' },
  announcement: { enabled: false, message: 'سلام' },
};

it.each([
  [' 2.0.16 ', false, null, false],
  ['2.0.17', false, null, true],
  ['2.0.17', true, null, true],
  ['2.0.17', true, '2.0.17', false],
  ['2.0.18', true, '2.0.17', true],
  ['2.0.17', false, '2.0.17', true],
])('server version %j, soft %j, dismissed %j: update shown %j', (version, soft, dismissed, isUpdateShown) => {
  const gates = readServerGates({ ...settings, version, softUpdateEnabled: soft }, dismissed);
  expect(gates.isUpdateShown).toBe(isUpdateShown);
});

it('reads messages only while they are switched on', () => {
  expect(readServerGates(settings, null)).toMatchObject({ lockdownMessage: null, announcement: '' });
  // A blank lockdown message must not leave the dialog empty, so the default text takes its place;
  // the announcement is trimmed.
  const closed = {
    ...settings,
    lockdown: { enabled: true, message: ' ' },
    announcement: { enabled: true, message: ' خبر ' },
  };
  expect(readServerGates(closed, null)).toMatchObject({
    lockdownMessage: maintenanceMessage,
    announcement: 'خبر',
  });
});
