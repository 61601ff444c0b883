export const settingsTabs = [
  { id: 'sound', label: 'صدا' },
  { id: 'graphics', label: 'گرافیک بازی' },
  { id: 'general', label: 'کلی' },
] as const;

export type SettingsTabId = (typeof settingsTabs)[number]['id'];

/** The tab that an arrow key selects; in a right-to-left row the left arrow selects the next one. */
export function tabAfterKey(key: string, active: SettingsTabId): SettingsTabId | null {
  const count = settingsTabs.length;
  const index = settingsTabs.findIndex((tab) => tab.id === active);
  const next = { ArrowLeft: index + 1, ArrowRight: index - 1 + count, Home: 0, End: count - 1 }[key];
  return next === undefined ? null : (settingsTabs[next % count]?.id ?? null);
}
