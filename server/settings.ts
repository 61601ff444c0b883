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

export function readSettings(store: Store): ServerSettings {
  const { id: _, version, ...settings } = store.settings.get('public') ?? freshSettings;
  return { ...settings, version: version ?? packageFile.version };
}

export function changeSettings(store: Store, patch: Partial<ServerSettings>): ServerSettings {
  const settings = { ...readSettings(store), ...patch };
  const version = settings.version === packageFile.version ? null : settings.version;
  store.settings.put({ ...settings, version, id: 'public' });
  return readSettings(store);
}
