/*
 * Reads and changes three app-wide settings: the lockdown, the announcement and the release, each
 * with its own pair of calls.
 */
import type { ReleaseSettings, SwitchedMessage } from '#rules/records/account.ts';
import { callApi } from '../client.ts';

export const getAdminLockdown = (token: string) => callApi('GET', '/admin/lockdown', { token });

/**
 * Lockdown and announcement share the body type `SwitchedMessage`, so the compiler does not notice
 * when one is passed to the other's function.
 */
export const patchAdminLockdown = (token: string, body: SwitchedMessage) =>
  callApi('PATCH', '/admin/lockdown', { token, body });

export const getAdminAnnouncement = (token: string) => callApi('GET', '/admin/announcement', { token });

export const patchAdminAnnouncement = (token: string, body: SwitchedMessage) =>
  callApi('PATCH', '/admin/announcement', { token, body });

export const getAdminRelease = (token: string) => callApi('GET', '/admin/release', { token });

export const patchAdminRelease = (token: string, body: ReleaseSettings) =>
  callApi('PATCH', '/admin/release', { token, body });
