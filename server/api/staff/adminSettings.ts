/*
 * Reads and changes the closure, the announcement and the release of the app. Each change may hold
 * just some of the fields; the rest keep their stored values. Closing the app also cancels
 * matches.
 */
import { z } from 'zod';
import {
  announcementMaxChars,
  releaseNoteItemMaxChars,
  releaseNoteMaxItems,
  releaseVersionMaxChars,
} from '#rules/administrativeDefaults.ts';
import { cancelMatchesDuringLockdown } from '../../matches/lockdown.ts';
import { Refusal } from '../../refusal.ts';
import { changeSettings, readSettings } from '../../settings.ts';
import type { RouteFamily } from '../api.ts';

const switchedMessage = z.object({
  enabled: z.boolean(),
  message: z.string().trim().max(announcementMaxChars),
});
const release = z.object({
  version: z.string().trim().min(1).max(releaseVersionMaxChars),
  changelog: z.array(z.string().trim().max(releaseNoteItemMaxChars)).max(releaseNoteMaxItems),
  softUpdateEnabled: z.boolean(),
});

/** Settings of the whole app: closure, announcement and release. */
export const adminSettings: RouteFamily = (api, context) => {
  const { alarms, store } = context;
  // The release has no key of its own in the settings; the schema picks its three fields out of
  // the whole.
  const readRelease = () => release.parse(readSettings(store));

  api.admin('GET', '/admin/lockdown', () => readSettings(store).lockdown);
  api.admin('PATCH', '/admin/lockdown', ({ body }) => {
    const lockdown = { ...readSettings(store).lockdown, ...body(switchedMessage.partial()) };
    // Must be worked out before saving, while the stored value is still the old one. Editing the
    // message of a closed app is not a closing, so it cancels nothing.
    const isClosing = lockdown.enabled && !readSettings(store).lockdown.enabled;
    const saved = changeSettings(store, { lockdown }).lockdown;
    if (isClosing) alarms.runNow('lockdown', () => cancelMatchesDuringLockdown(context));
    return saved;
  });

  api.admin('GET', '/admin/announcement', () => readSettings(store).announcement);
  api.admin('PATCH', '/admin/announcement', ({ body }) => {
    const announcement = { ...readSettings(store).announcement, ...body(switchedMessage.partial()) };
    // Checked on the merged value: `enabled` alone passes if a message is already stored, and
    // blanking the message of an enabled announcement is refused.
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
};
