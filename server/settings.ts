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
  const [parts, others] = [version, other].map((text) => text.split('.').map(Number));
  const at = parts?.findIndex((part, index) => part !== others?.[index]) ?? -1;
  return at >= 0 && (parts?.[at] ?? 0) > (others?.[at] ?? 0);
}

/** A version that staff announced before its release counts until this server has it. */
export function readSettings(store: Store): ServerSettings {
  const { id: _, version, ...settings } = store.settings.get('public') ?? freshSettings;
  const isAnnounced = version !== null && isLater(version, packageFile.version);
  return { ...settings, version: isAnnounced ? version : packageFile.version };
}

export function changeSettings(store: Store, patch: Partial<ServerSettings>): ServerSettings {
  const settings = { ...readSettings(store), ...patch };
  const version = settings.version === packageFile.version ? null : settings.version;
  store.settings.put({ ...settings, version, id: 'public' });
  return readSettings(store);
}
