/*
 * Lists the tabs of the bottom bar; administrators and observers get a fourth one leading to their
 * own panel.
 */
import type { UserRole } from '#rules/records/user.ts';
import type { SpriteName } from '#ui/pictures/spriteAtlas.ts';

export interface BottomNavTab {
  key: 'shop' | 'home' | 'chat' | 'panel';
  label: string;
  /** Tabs without a picture show only their label. */
  sprite?: SpriteName;
  path: string;
}

const playerTabs: BottomNavTab[] = [
  { key: 'shop', label: 'Shop', sprite: 'shop', path: '/shop' },
  { key: 'home', label: 'Battle', sprite: 'home', path: '/games' },
  { key: 'chat', label: 'Chat', sprite: 'social', path: '/chat' },
];

const panelPaths: Partial<Record<UserRole, string>> = { admin: '/panel', observer: '/observer-panel' };

/**
 * Roles without an entry in panelPaths, and guests, get the shared playerTabs array itself, so
 * callers must not modify it.
 */
export function navigationTabs(role: UserRole | undefined): BottomNavTab[] {
  const panelPath = role && panelPaths[role];
  return panelPath ? [...playerTabs, { key: 'panel', label: 'Panel', path: panelPath }] : playerTabs;
}
