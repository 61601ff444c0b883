/*
 * Keeps the public settings in one record with the id 'public'. A stored version of null stands
 * for the running release, so the required version moves along with updates unless staff have
 * announced another. readSettings resolves that null, changeSettings puts it back, and
 * followRelease clears an announcement that the release has reached.
 */
import type { ServerSettings } from '#rules/records/account.ts';
import packageFile from '../package.json' with { type: 'json' };
import type { PublicSettings } from './store/accounts.ts';
import type { Store } from './store.ts';

const freshSettings: PublicSettings = {
  id: 'public',
  version: null,
  changelog: [],
  softUpdateEnabled: false,
  lockdown: { enabled: false, message: '' },
  announcement: { enabled: false, message: '' },
};

/** Whether one version, such as "2.0.16", comes after another. */
function isLater(version: string, other: string): boolean {
  // Compares numbers, not text: "2.0.16" and "2.0.9" first differ at index 2, where 16 > 9. Equal
  // versions give -1 and so false.
  const [parts, others] = [version, other].map((text) => text.split('.').map(Number));
  const at = parts?.findIndex((part, index) => part !== others?.[index]) ?? -1;
  return at >= 0 && (parts?.[at] ?? 0) > (others?.[at] ?? 0);
}

export function readSettings(store: Store): ServerSettings {
  const { id: _, version, ...settings } = store.settings.get('public') ?? freshSettings;
  return { ...settings, version: version ?? packageFile.version };
}

/** At the start of a new release: a version that staff had announced before must not lock out its successors. */
export function followRelease(store: Store) {
  const settings = store.settings.get('public');
  if (settings?.version && !isLater(settings.version, packageFile.version)) {
    store.settings.put({ ...settings, version: null });
  }
}

export function changeSettings(store: Store, patch: Partial<ServerSettings>): ServerSettings {
  const settings = { ...readSettings(store), ...patch };
  // Without this, saving any other setting would pin the required version to the current release.
  const version = settings.version === packageFile.version ? null : settings.version;
  store.settings.put({ ...settings, version, id: 'public' });
  return readSettings(store);
}
