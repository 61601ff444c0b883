/*
 * Names the method, path and parameters of the endpoints for users, locations and settings, and
 * leaves the sending to `callApi`. Provinces, cities and settings are requested without a token.
 */
import type { UserReference } from '#rules/records/ids.ts';
import { callApi } from './client.ts';

export const patchUsersMeChangelogVersion = (token: string, body: { version: string }) =>
  callApi('PATCH', '/users/me/changelog-version', { token, body });

export const patchUsersMeAppTutorial = (token: string) =>
  callApi('PATCH', '/users/me/app-tutorial', {
    token,
    headers: { 'Content-Type': 'application/json' },
  });

export const getUserProfile = (token: string, user: UserReference) =>
  callApi('GET', '/users/:idOrHandle/profile', { token, params: { idOrHandle: user } });

export const getLocationsProvinces = () => callApi('GET', '/locations/provinces', {});

export const getLocationsProvinceCities = (provinceId: number) =>
  callApi('GET', '/locations/provinces/:provinceId/cities', { params: { provinceId } });

/**
 * `no-store` keeps the browser's own cache out of it, and the two headers ask caches on the way
 * for a fresh copy.
 */
export const getSettings = () =>
  callApi('GET', '/settings', {
    cache: 'no-store',
    headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' },
  });
