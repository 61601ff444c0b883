/*
 * Changes the signed-in user's picture list, which is stored as one comma-separated string. Both
 * functions save through the session store first and then patch the cached profile, so a failed
 * save leaves that cache untouched.
 */
import type { QueryClient } from '@tanstack/react-query';
import { withNewPrimaryAvatar } from '#core/hostMedia.ts';
import { postUploadsAvatarDelete } from '#core/rest/uploads.ts';
import { sessionStore } from '#core/session/store.ts';
import type { PublicProfile } from '#rules/records/account.ts';

/** Makes an uploaded picture the user's current one. */
export async function addOwnPicture(cache: QueryClient, url: string) {
  const { updateAvatar, user } = sessionStore.getState();
  if (!user) return;
  const avatarUrl = withNewPrimaryAvatar(user.avatarUrl, url);
  await updateAvatar(avatarUrl);
  const queryKey = ['profile', user.id];
  // Returning undefined for a profile that is not cached makes this a no-op instead of creating a
  // partial entry.
  cache.setQueryData<PublicProfile>(queryKey, (profile) => profile && { ...profile, avatarUrl });
  await cache.invalidateQueries({ queryKey });
}

/** Deletes one of the user's own pictures; the next one becomes the current one. Returns how many are left. */
export async function deleteOwnPicture(
  cache: QueryClient,
  profileKey: string,
  pictures: string[],
  index: number,
): Promise<number> {
  const { token, updateAvatar } = sessionStore.getState();
  // Filtering by position, not by value, removes one entry even if a URL occurs twice. Index 0 of
  // [a, b, c] leaves "b,c" and returns 2.
  const left = pictures.filter((_, position) => position !== index);
  const removed = pictures[index];
  try {
    if (token && removed) await postUploadsAvatarDelete(token, removed);
    await updateAvatar(left.join(','));
  } catch (error) {
    console.error('Failed to update avatar or delete from host', error);
    // Rethrown so that the caller does not treat the deletion as done.
    throw error;
  }
  cache.setQueryData<PublicProfile>(
    ['profile', profileKey],
    (profile) => profile && { ...profile, avatarUrl: left.join(',') || null },
  );
  return left.length;
}
