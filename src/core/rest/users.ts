import type { LocationRecord, PublicProfile, ServerSettings } from '#runtime/rules/records/account.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const patchUsersMeChangelogVersion = (token: string, body: { version: string }) =>
  callApi<{ lastChangelogVersion: string }>('PATCH', '/users/me/changelog-version', { token, body });

export const patchUsersMeAppTutorial = (token: string) =>
  callApi<object>('PATCH', '/users/me/app-tutorial', {
    token,
    headers: { 'Content-Type': 'application/json' },
  });

export const getUserProfile = (token: string, userId: string) =>
  callApi<PublicProfile>('GET', apiPath`/users/${userId}/profile`, { token });

export const getLocationsProvinces = () => callApi<LocationRecord[]>('GET', '/locations/provinces');

export const getLocationsProvinceCities = (provinceId: number) =>
  callApi<LocationRecord[]>('GET', apiPath`/locations/provinces/${provinceId}/cities`);

export const getSettings = () =>
  callApi<ServerSettings>('GET', '/settings', {
    cache: 'no-store',
    headers: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' },
  });
