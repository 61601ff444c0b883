import { z } from 'zod';
import {
  announcementMaxChars,
  releaseNoteItemMaxChars,
  releaseNoteMaxItems,
  releaseVersionMaxChars,
} from '#runtime/rules/administrativeDefaults.ts';
import { changeSettings, readSettings } from '../settings.ts';
import type { RouteFamily } from './api.ts';

const switchedMessage = z.object({
  enabled: z.boolean(),
  message: z.string().trim().max(announcementMaxChars),
});
const release = z.object({
  version: z.string().trim().min(1).max(releaseVersionMaxChars),
  changelog: z.array(z.string().trim().max(releaseNoteItemMaxChars)).max(releaseNoteMaxItems),
  softUpdateEnabled: z.boolean(),
});

export const settings: RouteFamily = (api, { store }) => {
  const readRelease = () => release.parse(readSettings(store));

  api.anyone('GET', '/health', ({ reply }) => {
    reply.header('Access-Control-Allow-Origin', '*');
    return { status: 'ok' };
  });
  api.anyone('GET', '/settings', ({ reply }) => {
    reply.header('Cache-Control', 'no-store');
    return readSettings(store);
  });

  for (const name of ['lockdown', 'announcement'] as const) {
    api.admin('GET', `/admin/${name}`, () => readSettings(store)[name]);
    api.admin('PATCH', `/admin/${name}`, ({ body }) => {
      const wish = body(switchedMessage.partial());
      return changeSettings(store, { [name]: { ...readSettings(store)[name], ...wish } })[name];
    });
  }
  api.admin('GET', '/admin/release', readRelease);
  api.admin('PATCH', '/admin/release', ({ body }) => {
    changeSettings(store, body(release.partial()));
    return readRelease();
  });
};
