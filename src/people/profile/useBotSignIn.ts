/*
 * Switches the current session to a bot account after a browser confirmation. `signInAs` starts
 * the mutation, the session store does the actual switch, and success leads to the home page.
 * Callers can hook into either outcome.
 */
import { useMutation } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { sessionStore } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';

interface BotSignInOptions {
  onSignedIn?: () => void;
  /** Besides the toast, which shows the error's message or `fallback`. */
  onError?: (error: unknown, fallback: string) => void;
}

/** Signs a staff member in as a bot, after asking him. */
export function useBotSignIn({ onSignedIn, onError }: BotSignInOptions) {
  const navigate = useNavigate();
  const signIn = useMutation({
    mutationFn: (botId: UserId) => sessionStore.getState().impersonateBot(botId),
    onSuccess: () => {
      showToast('وارد اکانت ربات شدید', 'success');
      onSignedIn?.();
      // Replaces the history entry, so going back does not return to the page where the switch was
      // made.
      navigate('/', { replace: true });
    },
    onError: (error) => {
      const fallback = 'ورود به اکانت ربات ناموفق بود';
      showFailure(error, fallback);
      onError?.(error, fallback);
    },
  });
  // `pendingId` is the bot whose sign-in is running, which lets a list mark that one row; it is
  // null otherwise.
  return {
    pendingId: signIn.isPending ? signIn.variables : null,
    /** Takes a UUID. */
    signInAs: (botId: UserId) => {
      if (confirm('آیا مطمئن هستید که می‌خواهید وارد اکانت این ربات شوید؟')) signIn.mutate(botId);
    },
  };
}
