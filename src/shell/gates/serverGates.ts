import { isCurrentAppVersion } from '#media/platform.ts';
import { maintenanceMessage } from '#rules/administrativeDefaults.ts';
import type { ServerSettings } from '#rules/records/account.ts';

/** Restrictions for this build from the public server settings. */
export interface ServerGates {
  serverVersion: string;
  isOutdated: boolean;
  /** The user can postpone the update. */
  isUpdateSoft: boolean;
  isUpdateShown: boolean;
  /** Null while the app is open to everyone. */
  lockdownMessage: string | null;
  /** Empty without an announcement. */
  announcement: string;
}

export const openGates: ServerGates = {
  serverVersion: '',
  isOutdated: false,
  isUpdateSoft: false,
  isUpdateShown: false,
  lockdownMessage: null,
  announcement: '',
};

export function readServerGates(settings: ServerSettings, dismissedVersion: string | null): ServerGates {
  const { version, softUpdateEnabled, lockdown, announcement } = settings;
  const isOutdated = !isCurrentAppVersion(version);
  const isUpdateSoft = softUpdateEnabled === true;
  const isDismissed = isUpdateSoft && dismissedVersion === version.trim();
  return {
    serverVersion: version,
    isOutdated,
    isUpdateSoft,
    isUpdateShown: isOutdated && !isDismissed,
    lockdownMessage: lockdown?.enabled === true ? lockdown.message?.trim() || maintenanceMessage : null,
    announcement: announcement?.enabled === true ? (announcement.message?.trim() ?? '') : '',
  };
}
