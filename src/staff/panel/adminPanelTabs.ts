/** In the order of their buttons. */
export const adminPanelTabs = [
  { key: 'rooms', label: 'Rooms' },
  { key: 'chat', label: 'Chat' },
  { key: 'users', label: 'Users' },
  { key: 'games', label: 'Games' },
  { key: 'shop', label: 'Shop' },
  { key: 'castle', label: 'Castle' },
  { key: 'bots', label: 'Bots' },
  { key: 'ai', label: 'AI' },
  { key: 'locations', label: 'Locations' },
  { key: 'support', label: 'Support' },
  { key: 'reports', label: 'Reports' },
  { key: 'payments', label: 'Finance' },
  { key: 'sms', label: 'SMS' },
  { key: 'monitoring', label: 'Server' },
  { key: 'presence-peaks', label: 'Peak Online' },
  { key: 'ftp', label: 'FTP Host' },
] as const;

/**
 * Derived from the list, so the lookup in readAdminPanelTab can return no key without a button.
 */
export type AdminPanelTab = (typeof adminPanelTabs)[number]['key'];
export type AdminChatSubtab = 'room' | 'user';

/**
 * Renaming either key makes browsers forget the choice they have stored, and the panel falls back
 * to its defaults.
 */
export const adminPanelTabKey = 'nuvaro:admin-panel-tab';
export const adminChatSubtabKey = 'nuvaro:admin-panel-chat-subtab';

/**
 * Browsers may throw on mere access to localStorage when storage is blocked. The null returned
 * then looks the same as a key never written.
 */
function readText(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writeText(key: string, text: string) {
  try {
    localStorage.setItem(key, text);
  } catch {
    // Without storage the panel opens on its first tab again.
  }
}

/**
 * Accepts a stored text only if it is still a key of the list: "shop" gives "shop", while null or
 * an unknown text gives "users".
 */
export function readAdminPanelTab(): AdminPanelTab {
  const stored = readText(adminPanelTabKey);
  // Name of the chat tab in earlier versions.
  if (stored === 'room-chat') return 'chat';
  return adminPanelTabs.find(({ key }) => key === stored)?.key ?? 'users';
}

/**
 * Anything except the exact text "user" counts as "room", including null.
 */
export const readAdminChatSubtab = (): AdminChatSubtab =>
  readText(adminChatSubtabKey) === 'user' ? 'user' : 'room';
