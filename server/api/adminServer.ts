/*
 * Lets admins read and change the settings of the whole app, and look at the machine's state. Most
 * changes follow one path: the body is checked, laid over what is stored, saved and read back.
 * Starting a lockdown also cancels matches, as an alarm.
 */
import { z } from 'zod';
import {
  announcementMaxChars,
  freeDailyGameLimitMax,
  releaseNoteItemMaxChars,
  releaseNoteMaxItems,
  releaseVersionMaxChars,
} from '#rules/administrativeDefaults.ts';
import { probeDownloadHost } from '../files/downloadHost.ts';
import { cancelMatchesDuringLockdown } from '../matches/lockdown.ts';
import { Refusal } from '../refusal.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { changeSettings, readSettings } from '../settings.ts';
import { createCpuMeter } from '../staff/cpuMeter.ts';
import { measureServer } from '../staff/metrics.ts';
import type { RouteFamily } from './api.ts';

const switchedMessage = z.object({
  enabled: z.boolean(),
  message: z.string().trim().max(announcementMaxChars),
});
/**
 * Also picks these three fields out of all settings when they are read, as parsing drops unknown
 * keys.
 */
const release = z.object({
  version: z.string().trim().min(1).max(releaseVersionMaxChars),
  changelog: z.array(z.string().trim().max(releaseNoteItemMaxChars)).max(releaseNoteMaxItems),
  softUpdateEnabled: z.boolean(),
});
const gameLimits = z.object({ freeDailyGameLimit: z.int().min(0).max(freeDailyGameLimitMax) });

/** Settings of the whole app, and the state of the machine that it runs on. */
export const adminServer: RouteFamily = (api, context) => {
  const { alarms, store } = context;
  // Made once at registration and shared by all calls for metrics.
  const cpu = createCpuMeter(alarms);
  const readRelease = () => release.parse(readSettings(store));
  const readGameLimits = () => gameLimits.parse(readPlaySettings(store));

  api.admin('GET', '/admin/lockdown', () => readSettings(store).lockdown);
  api.admin('PATCH', '/admin/lockdown', ({ body }) => {
    const lockdown = { ...readSettings(store).lockdown, ...body(switchedMessage.partial()) };
    // Has to be worked out before the save, which would make both sides equal. Editing the message
    // during a lockdown gives false, so matches are not cancelled a second time.
    const isClosing = lockdown.enabled && !readSettings(store).lockdown.enabled;
    const saved = changeSettings(store, { lockdown }).lockdown;
    // As an alarm, a cancellation that fails is tried again, and the admin still gets the saved
    // settings.
    if (isClosing) alarms.runNow('lockdown', () => cancelMatchesDuringLockdown(context));
    return saved;
  });

  api.admin('GET', '/admin/announcement', () => readSettings(store).announcement);
  api.admin('PATCH', '/admin/announcement', ({ body }) => {
    const announcement = { ...readSettings(store).announcement, ...body(switchedMessage.partial()) };
    // Checks the merged result, so emptying the message of an enabled announcement is refused as
    // well.
    if (announcement.enabled && !announcement.message) {
      throw new Refusal('برای فعال‌سازی اطلاع‌رسانی باید پیام وارد شود');
    }
    return changeSettings(store, { announcement }).announcement;
  });

  api.admin('GET', '/admin/release', readRelease);
  api.admin('PATCH', '/admin/release', ({ body }) => {
    changeSettings(store, body(release.partial()));
    return readRelease();
  });

  api.admin('GET', '/admin/game-limits', readGameLimits);
  api.admin('PATCH', '/admin/game-limits', ({ body }) => {
    store.playSettings.put({ ...readPlaySettings(store), ...body(gameLimits) });
    return readGameLimits();
  });

  api.admin('GET', '/admin/system/metrics', ({ query, request }) => {
    // The slow part is left out for `includeFtp=0`; without the parameter it is included.
    const { includeFtp } = query(z.object({ includeFtp: z.coerce.number().optional() }));
    return measureServer(context, cpu, request, includeFtp !== 0);
  });
  api.admin('GET', '/admin/system/connectivity-probe', ({ reply, request }) => {
    // A stored answer would tell nothing about the connection now.
    reply.header('Cache-Control', 'no-store');
    return probeDownloadHost(context.options, request);
  });
};
