/*
 * Turns the phone's address book into a sorted list of players. It checks the permission, reads
 * the contacts, sends their numbers to the server in slices, one after the other, and collects the
 * answers in a map by user id. An abort makes it throw instead of returning a partial list.
 */
import { postFriendsContactsMatch } from '#core/rest/friends.ts';
import { displayNameOf } from '#people/names.ts';
import type { PersonRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import { contactsChunkSize } from '#rules/sharedRules.ts';
import { getContactsPlugin } from './contactsPlugin.ts';

export interface KnownContact {
  /** As in the address book, if it has a name there. */
  name: string;
  user: PersonRecord;
}

/** The players among the phone's contacts, by name; null without the permission to read them. */
export async function matchPhoneContacts(
  token: string,
  signal?: AbortSignal,
): Promise<KnownContact[] | null> {
  const plugin = getContactsPlugin();
  // A missing plugin already fails the first test; the second one lets TypeScript treat `plugin`
  // as defined below.
  if ((await plugin?.checkPermissions())?.contacts !== 'granted' || !plugin) return null;
  // A cancellation during the permission check stops here, before the address book is read.
  signal?.throwIfAborted();
  const { contacts } = await plugin.readPhoneContacts();
  const found = new Map<UserId, KnownContact>();
  for (let start = 0; start < contacts.length; start += contactsChunkSize) {
    signal?.throwIfAborted();
    const slice = contacts.slice(start, start + contactsChunkSize);
    const phones = slice.map(({ phone }) => phone);
    for (const { contactIndex, user } of await postFriendsContactsMatch(token, phones, signal)) {
      // The first contact of a player gives the name, even if a later number leads to the same
      // player.
      if (found.has(user.id)) continue;
      // `contactIndex` counts within the slice: with slices of 500, index 3 of the second one is
      // contact 503. A blank name is empty after trimming and falls back to the display name.
      found.set(user.id, { name: slice[contactIndex]?.name?.trim() || displayNameOf(user), user });
    }
  }
  return [...found.values()].sort((a, b) => a.name.localeCompare(b.name, 'fa'));
}
