export interface PhoneContact {
  name: string;
  /** As it is stored on the phone. */
  phone: string;
}

type PermissionState = 'granted' | 'denied' | 'prompt' | 'prompt-with-rationale';

/** The Android wrapper's access to the address book. */
export interface ContactsPlugin {
  checkPermissions: () => Promise<{ contacts: PermissionState }>;
  requestPermissions: () => Promise<{ contacts: PermissionState }>;
  readPhoneContacts: () => Promise<{ contacts: PhoneContact[] }>;
}

const isPlugin = (plugin: unknown): plugin is ContactsPlugin => typeof plugin === 'object' && plugin !== null;

/** Undefined outside the Android wrapper. */
export function getContactsPlugin(): ContactsPlugin | undefined {
  const native = globalThis.window?.NuvaroNative;
  const plugin = native?.getPlatform?.() === 'android' ? native.Plugins?.NuvaroContacts : undefined;
  return isPlugin(plugin) ? plugin : undefined;
}
