/*
 * Answers two calls without a sign-in: a health check that pages of any origin may read, and the
 * settings, which caches must not keep.
 */
import { readSettings } from '../settings.ts';
import type { RouteFamily } from './api.ts';

export const settings: RouteFamily = (api, { store }) => {
  api.anyone('GET', '/health', ({ reply }) => {
    reply.header('Access-Control-Allow-Origin', '*');
    return { status: 'ok' };
  });
  api.anyone('GET', '/settings', ({ reply }) => {
    reply.header('Cache-Control', 'no-store');
    return readSettings(store);
  });
};
