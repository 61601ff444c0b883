/*
 * Posts a request for the support account with the current session token when its floating button
 * is pressed. Success invalidates the friends and support-contact queries, so the lists that read
 * them load again; failure shows a message and leaves the cache as it was. The button is disabled
 * while nobody is signed in and shows its loading state while the mutation is pending.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { postFriendsSupport } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { FloatingActionButton } from '#ui/buttons/FloatingActionButton.tsx';
import { supportIconUrl } from '../pictures.ts';

/** Puts the support account back into the list. */
export function SupportButton() {
  const cache = useQueryClient();
  const isSignedIn = useIsSignedIn();
  const addSupport = useMutation({
    mutationFn: () => postFriendsSupport(readSessionToken()),
    // Returning the promise keeps the mutation pending until both refetches have ended, so the
    // button stays in its loading state until the lists are current.
    onSuccess: () =>
      Promise.all([
        cache.invalidateQueries({ queryKey: ['friends'] }),
        cache.invalidateQueries({ queryKey: ['support-contact'] }),
      ]),
    onError: (error) => showFailure(error, 'افزودن پشتیبانی ناموفق بود.'),
  });
  return (
    <FloatingActionButton
      aria-label="افزودن دوباره پشتیبانی"
      iconSrc={supportIconUrl}
      iconAlt="پشتیبانی"
      size={48}
      bottomOffset={118}
      className="right-[5.75rem]! md:right-[6.25rem]!"
      disabled={!isSignedIn}
      isLoading={addSupport.isPending}
      onClick={() => {
        playClickSound();
        addSupport.mutate();
      }}
    />
  );
}
