/*
 * Checks which tab and chat subtab the admin panel opens on for various stored texts, and when
 * storage is missing.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  adminChatSubtabKey,
  adminPanelTabKey,
  readAdminChatSubtab,
  readAdminPanelTab,
} from './adminPanelTabs.ts';

// Puts the real localStorage global back, so that no stub leaks into the next test.
afterEach(() => vi.unstubAllGlobals());

/**
 * Missing keys give null, as in the real getItem; an empty string is passed on as stored.
 */
const store = (entries: Record<string, string>) =>
  vi.stubGlobal('localStorage', { getItem: (key: string) => entries[key] ?? null });

test.each([
  ['locations', 'user', 'locations', 'user'],
  ['room-chat', 'room', 'chat', 'room'],
  ['no such tab', 'neither', 'users', 'room'],
  ['', '', 'users', 'room'],
])('stored as "%s" and "%s" the panel opens on %s and %s', (tab, subtab, shownTab, shownSubtab) => {
  store({ [adminPanelTabKey]: tab, [adminChatSubtabKey]: subtab });
  expect([readAdminPanelTab(), readAdminChatSubtab()]).toEqual([shownTab, shownSubtab]);
});

test('without storage the panel opens on the users', () => {
  // Reading getItem of undefined throws, which takes the readers through their catch branch.
  vi.stubGlobal('localStorage', undefined);
  expect([readAdminPanelTab(), readAdminChatSubtab()]).toEqual(['users', 'room']);
});
